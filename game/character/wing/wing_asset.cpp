/*
 * Keeps which wings are unlocked and which pair is worn, and announces each change. Unlock, Equip
 * and Unequip write to the shared Data_Wing block first and post their event afterwards, so
 * listeners already find the new state there.
 */
#include "game/character/wing/wing_asset.h"

#include "engine/core/type_registry.h"
#include "game/character/item/item_events.h"
#include "game/character/wing/factory_wing.h"

namespace Game {

REGISTER_TYPE(Wing_Asset, "Game.Wing_Asset", Asset);
REGISTER_TYPE(Wing, "Game.Wing", Component);

using Parlex::StaticBus;

void Data_Wing::Describe(Fields& fields) {
  fields("_data", _data);
  fields("_equipped", _equipped);
}
void Data_Wing::Init() {
  DataBlock::Init();
  Parlex::EnsureCell(_equipped, "");
}

void Wing_Asset::Describe(Fields& fields) {
  fields("_ID", _ID);
  fields("_name", _name);
  fields("_thumbnail", _thumbnail);
  fields("_prefab", _prefab);
  fields("_jumpMutiplier", _jumpMutiplier);
}

void Wing_Asset::Unlock() {
  // The exchange sets the flag and returns the old one, so a repeated unlock posts nothing.
  if (std::exchange(Data_Wing::Get(_ID).isUnlocked, true)) return;
  StaticBus<Event_Wing_Unlocked>::Post({.config = Factory_Wing::Get(_ID)});
}

void Wing_Asset::Equip() {
  if (!IsUnlocked()) return;
  Data_Wing::Equipped().SetValue(_ID);
  StaticBus<Event_Wing_Equip>::Post({.config = Factory_Wing::Get(_ID)});
}

void Wing_Asset::Unequip() {
  // Taking off a pair that isn't worn must not clear the ID of another.
  if (Data_Wing::Equipped().Value() != _ID) return;
  Data_Wing::Equipped().SetValue("");
  StaticBus<Event_Wing_Unequip>::Post({.config = Factory_Wing::Get(_ID)});
}

}  // namespace Game
