/*
 * Keeps the item rules of the running minigame and picks what a character may hold. Restore()
 * derives the rules from the minigame's type; OverrideAvailableItems() can replace the NPCs' list
 * until the next Restore(). GetEquippableItem() reads them for both sides: the player gets the
 * equipped item, an NPC a random one from the list.
 */
#include "game/character/item/item_static.h"

#include "base/ui/extensions/extensions_list.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/run_static.h"
#include "game/character/character.h"
#include "game/character/item/factory_item.h"
#include "game/character/player/game_static.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

namespace {

using Items = std::vector<Shared<Item_Asset>>;

// Until Restore() or an override fills the list, NPCs get nothing, though items count as
// available.
struct Rules {
  Parlex::DataValue<bool> isItemAvailable{true}, isRollingAllowed{true};
  Items available;
};
RunStatic<Rules> s_rules;

// Bans hold only for the list of the NPCs; the player's item isn't checked against them.
bool IsBannedForAI(Item_Type type) {
  Minigame_Type game = Minigame_Static::Type().Value();
  if (game == Minigame_Type::SnakeTower) return type == Item_Type::SerahpBlade;
  return game == Minigame_Type::CamoTower &&
         (type == Item_Type::SerahpBlade || type == Item_Type::SwordDeadly);
}

}  // namespace

Parlex::DataValue<bool>& Item_Static::IsItemAvailable() { return s_rules->isItemAvailable; }
Parlex::DataValue<bool>& Item_Static::IsRollingAllowed() { return s_rules->isRollingAllowed; }
const Items& Item_Static::AvailableItems() { return s_rules->available; }
void Item_Static::OverrideAvailableItems(Items items) { s_rules->available = std::move(items); }

void Item_Static::Restore() {
  Items available;
  for (const Shared<Item_Asset>& item : Factory_Item::Configs())
    if (item && !IsBannedForAI(item->Type())) available.push_back(item);
  OverrideAvailableItems(std::move(available));
  IsItemAvailable().SetValue(
      Minigame_Static::IsWeaponAllowedForType(Minigame_Static::Type().Value()));
  IsRollingAllowed().SetValue(true);
}

Shared<Item_Info> Item_Static::GetEquippableItem(const Ref<Character>& character) {
  if (!IsItemAvailable().Value() || !character) return {};
  if (character->IsPlayer()) {
    Shared<Item_Asset> item = Factory_Item::GetEquipped();
    return item ? item->BaseInfo() : nullptr;
  }
  const Items& available = AvailableItems();
  if (available.empty() || character->ForceNoWeapon().Value()) return {};
  float weight = std::max(character->RangedWeaponWeight, 0.0f);
  // From a weight of 1 on, ranged items are as likely as the others, so a plain draw will do.
  if (weight >= 1) return ExtensionsList::GetRandom(available)->BaseInfo();

  Items ranged, others;
  for (const Shared<Item_Asset>& item : available)
    (IsRangedThrow(item->Type()) ? ranged : others).push_back(item);
  // Each ranged item counts as `weight`, each other item as 1. With 3 ranged, 6 others and a
  // weight of 0.5 the total is 7.5. A random value of 0.5 gives 3.75, so others[3]; 0.9 gives
  // 6.75, past the 6 others, so one of the ranged.
  float total = weight * static_cast<float>(ranged.size()) + static_cast<float>(others.size());
  // Happens if all are ranged and the weight is 0. The NPC then still gets one of them.
  if (total <= 0) return ExtensionsList::GetRandom(available)->BaseInfo();
  auto drawn = static_cast<size_t>(Random::Global().Value() * total);
  // A random value of 1 would land just past the others, and there would be no ranged item to
  // draw.
  if (ranged.empty()) drawn = std::min(drawn, others.size() - 1);
  return (drawn < others.size() ? others[drawn] : ExtensionsList::GetRandom(ranged))->BaseInfo();
}

bool Item_Static::CanPlayerHold(const Item_Asset& item) {
  const Ref<Character> player = GameStatic::PlayersCharacter();
  const Shared<Item_Info> info = item.BaseInfo();
  // Only items that can attack are refused to a player without weapons; others can still be held.
  return IsItemAvailable().Value() &&
         !(info && info->IsAttackable() && player && player->ForceNoWeapon().Value());
}

Task<> Item_Static::TellWhereToHold(Shared<Item_Asset> item) {
  constexpr float kTimeToRead = 2;  // seconds
  co_await WaitUntil([] { return Parlex::PopupManager::Count() == 0; });
  // Checked after the wait, as the player may have changed items or minigames by then.
  if (item->IsEquipped() && !CanPlayerHold(*item))
    Parlex::UINotificationText::Push(GameConstants::MsgWeaponElsewhere(), kTimeToRead);
}

}  // namespace Game
