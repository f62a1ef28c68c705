/*
 * Finds items by ID, type or rank, and keeps the two equipped slots valid. OnInitialize builds the
 * lookup maps from the authored list and the carpet, and the bulk updates run over the same map of
 * IDs. The slots are stored in Data_Item as IDs, so both getters first call EnsureEquippedSlots,
 * which rewrites those that no longer fit.
 */
#include "game/character/item/factory_item.h"

#include "engine/core/type_registry.h"
#include "game/character/item/item_events.h"

namespace Game {

REGISTER_TYPE(Factory_Item, "Game.Factory_Item", Asset);

void Factory_Item::Describe(Fields& fields) {
  fields("_configs", _configs);
  fields("_default", _default);
  fields("_carpet", _carpet);
  fields("_frameByRank", _frameByRank);
}

void Factory_Item::OnInitialize() {
  _byId.clear();
  _byType.clear();
  // When two entries share an ID or a type, the later one wins; the carpet is added last and so
  // wins over both.
  for (const Item& item : _configs) {
    if (!item) continue;
    _byId[item->ID()] = item;
    _byType[item->Type()] = item;
  }
  if (_carpet) _byId[_carpet->ID()] = _byType[Item_Type::Carpet] = _carpet;
  for (const Item& item : _configs)
    if (item) item->UpdatePerLives();
}

// A missing key gives an empty pointer and, unlike operator[], adds nothing to the map.
template <class Map, class Key>
static auto Find(const Map& map, const Key& key) {
  auto found = map.find(key);
  return found == map.end() ? typename Map::mapped_type() : found->second;
}
Factory_Item::Item Factory_Item::Get(const std::string& id) { return Find(Loaded()._byId, id); }
Factory_Item::Item Factory_Item::Get(Item_Type type) { return Find(Loaded()._byType, type); }
Shared<Sprite> Factory_Item::Get(Item_Rank rank) { return Find(Loaded()._frameByRank, rank); }

// Items that no longer exist or are no longer owned are replaced by their slot's default.
void Factory_Item::EnsureEquippedSlots() {
  Parlex::DataValue<std::string>&hand = Data_Item::Equipped(), &buff = Data_Item::EquippedBuff();
  Item held = Get(hand.Value()), standard = DefaultWeapon();
  bool isSupport = held && held->Class() == Item_Class::Support;
  // A support item found in the hand moves to the buff slot if that is free, and this must happen
  // before the hand is overwritten. If the slot is taken, the item is simply dropped from the
  // hand.
  if (isSupport && buff.Value().empty()) buff.SetValue(held->ID());
  // The default weapon is let through without being unlocked.
  if (held != standard && (!held || isSupport || !held->IsUnlocked()))
    hand.SetValue(standard ? standard->ID() : "");
  // Checked after the move above, so a support item that came from the hand must be unlocked too.
  if (buff.Value().empty()) return;
  Item support = Get(buff.Value());
  if (!support || !support->IsUnlocked()) buff.SetValue("");
}

Factory_Item::Item Factory_Item::GetEquipped() {
  EnsureEquippedSlots();
  return Get(Data_Item::Equipped().Value());
}

Factory_Item::Item Factory_Item::GetEquippedBuff() {
  EnsureEquippedSlots();
  const std::string& id = Data_Item::EquippedBuff().Value();
  return id.empty() ? nullptr : Get(id);
}

void Factory_Item::EquipNothing() {
  Data_Item::Equipped().SetValue("");
  Data_Item::EquippedBuff().SetValue("");
  // Posted once both slots are cleared, so that listeners find the final state.
  Parlex::StaticBus<Event_Item_Equipped>::Post({});
}

void Factory_Item::UnlockAll() {
  for (const auto& [id, item] : Loaded()._byId) item->Unlock();
}
void Factory_Item::UpdatePerLives() {
  for (const auto& [id, item] : Loaded()._byId) item->UpdatePerLives();
}
void Factory_Item::UpdatePerSession() {
  for (const auto& [id, item] : Loaded()._byId) item->UpdatePerSession();
}

}  // namespace Game
