/*
 * Holds the player's progress in the painting game as observable cells. Single values such as
 * levels get their starting cells in Init, while unlocks and item counts live in maps by key,
 * whose cells the static getters ensure when asked. The getters return references to the cells of
 * the one shared instance, so callers read and change the same value. Describe names the fields
 * for the engine.
 */
#include "game/paint/data_paint_keyboard.h"

#include "game/paint/factory_paint_keyboard.h"

namespace Game {

using Parlex::DataValue;
using Parlex::EnsureCell;

void Data_PaintKeyboard::Describe(Fields& fields) {
  fields("_fieldUnlocked", _fieldUnlocked);
  fields("_inkUnlocked", _inkUnlocked);
  fields("_inkEquipped", _inkEquipped);
  fields("_itemUnlocked", _itemUnlocked);
  fields("_itemCount", _itemCount);
  fields("_canLevel", _canLevel);
  fields("_tankCapacityLevel", _tankCapacityLevel);
  fields("_tankRegenLevel", _tankRegenLevel);
  fields("_walkSpeedLevel", _walkSpeedLevel);
  fields("_workerSpeedLevel", _workerSpeedLevel);
  fields("_rollSizeLevel", _rollSizeLevel);
  fields("_workerPurchaseCount", _workerPurchaseCount);
  fields("_rebirthLevel", _rebirthLevel);
  fields("_rollLuck", _rollLuck);
  fields("_rollSpeedLevel", _rollSpeedLevel);
  fields("_moneyX2EndUnix", _moneyX2EndUnix);
  fields("_tutorialPhase", _tutorialPhase);
  fields("_isTutorialCompleted", _isTutorialCompleted);
}

// Upgrade levels mostly start at 1, but roll size, roll speed, rebirths and purchases start at 0.
// The maps need no cells here, as their getters supply them.
void Data_PaintKeyboard::Init() {
  DataBlock::Init();
  EnsureCell(_inkEquipped, "");
  EnsureCell(_canLevel, 1);
  EnsureCell(_tankCapacityLevel, 1);
  EnsureCell(_tankRegenLevel, 1);
  EnsureCell(_walkSpeedLevel, 1);
  EnsureCell(_workerSpeedLevel, 1);
  EnsureCell(_rollSizeLevel, 0);
  EnsureCell(_workerPurchaseCount, 0);
  EnsureCell(_rebirthLevel, 0);
  // The start value comes from the factory, so it has to be available before this runs.
  EnsureCell(_rollLuck, Factory_PaintKeyboard::RollLuckStart());
  EnsureCell(_rollSpeedLevel, 0);
  EnsureCell(_moneyX2EndUnix, 0);
  EnsureCell(_tutorialPhase, 1);
  EnsureCell(_isTutorialCompleted, false);
}

// A field that was never unlocked reads as false, so callers needn't check whether it is known.
DataValue<bool>& Data_PaintKeyboard::GetFieldUnlocked(const std::string& uuid) {
  return EnsureCell(Instance()._fieldUnlocked, uuid, false);
}
DataValue<bool>& Data_PaintKeyboard::GetInkUnlocked(const std::string& key) {
  return EnsureCell(Instance()._inkUnlocked, key, false);
}
DataValue<bool>& Data_PaintKeyboard::GetItem(const std::string& key) {
  return EnsureCell(Instance()._itemUnlocked, key, false);
}
// Counts are kept apart from the unlock flags, so changing one leaves the other as it is.
DataValue<int>& Data_PaintKeyboard::GetItemCount(const std::string& key) {
  return EnsureCell(Instance()._itemCount, key, 0);
}

void Data_PaintKeyboard::AddItemCount(const std::string& key, int delta) {
  // This can't take items away: a delta of zero or less, or an empty key, changes nothing. With 2
  // items and a delta of 3 the count becomes 5.
  if (key.empty() || delta <= 0) return;
  DataValue<int>& count = GetItemCount(key);
  count.SetValue(count.Value() + delta);
}

void Data_PaintKeyboard::ResetInkUnlocked() {
  // Sets the cells to false instead of erasing them, so references to them stay good. The equipped
  // ink isn't touched.
  for (auto& [key, isUnlocked] : Instance()._inkUnlocked) isUnlocked->SetValue(false);
}

}  // namespace Game
