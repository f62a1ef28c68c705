/*
 * Finds wings by id through a map that is built from the configured list when the asset
 * initializes. A zone doesn't dress a character itself: it posts equip and unequip events on a bus
 * and remembers what it lent to whom.
 */
#include "game/character/wing/factory_wing.h"

#include "base/core/optimize/script_lookup.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/item/item_events.h"
#include "game/character/skin/character_skin_asset.h"

namespace Game {

REGISTER_TYPE(Factory_Wing, "Game.Factory_Wing", Asset);
REGISTER_TYPE(Wing_Zone, "Game.Wing_Zone", Component);

constexpr char kWingSocola[] = "Wing_Socola";

void Factory_Wing::Describe(Fields& fields) {
  fields("_wingAssets", _wingAssets);
  fields("_skinsWithBuiltInWing", _skinsWithBuiltInWing);
}

void Factory_Wing::OnInitialize() {
  // Emptied first, so that a repeated initialization keeps no old entries. Wings without an id are
  // left out, and of two with the same id the later one wins.
  _byId.clear();
  for (const Shared<Wing_Asset>& wing : _wingAssets)
    if (wing && !wing->ID().empty()) _byId[wing->ID()] = wing;
}

Shared<Wing_Asset> Factory_Wing::Get(const std::string& id) {
  const auto& all = Loaded()._byId;
  if (auto found = all.find(id); found != all.end()) return found->second;
  // An unknown id is logged and gives null; GetWingSocola returns null without a message.
  Log::Warning("Wing with ID '" + id + "' not found.");
  return {};
}

Shared<Wing_Asset> Factory_Wing::GetWingSocola() {
  const auto& all = Loaded()._byId;
  auto found = all.find(kWingSocola);
  return found == all.end() ? nullptr : found->second;
}

bool Factory_Wing::HasBuiltInWing(const Shared<Character_Skin_Asset>& skin) {
  const auto& skins = Loaded()._skinsWithBuiltInWing;
  return skin && std::ranges::find(skins, skin) != skins.end();
}

void Wing_Zone::OnTriggerEnter(const Contact& contact) {
  Ref<Character> character = Parlex::OptScriptLookup::TryFindFirst<Character>(contact.other);
  if (!character) return;
  Shared<Wing_Asset> wing = _wingAsset ? _wingAsset : Factory_Wing::GetWingSocola();
  Parlex::StaticBus<Event_Wing_Equip>::Post({.config = wing, .character = character});
  // An entry that already exists stays, so a repeated entry doesn't replace the wing recorded
  // first.
  _lent.try_emplace(character.Id(), wing);
}

void Wing_Zone::OnTriggerExit(const Contact& contact) {
  Ref<Character> character = Parlex::OptScriptLookup::TryFindFirst<Character>(contact.other);
  auto lent = _lent.find(character.Id());
  if (!character || lent == _lent.end()) return;
  Parlex::StaticBus<Event_Wing_Unequip>::Post({.config = lent->second, .character = character});
  // Forgotten once taken back, so another exit without a new entry posts nothing.
  _lent.erase(lent);
}

}  // namespace Game
