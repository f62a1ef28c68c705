/*
 * Rolls keycaps by weight and records which ones are unlocked. The draw and the expected number of
 * rolls both use WeightOf, so they work from the same weights for a given luck.
 */
#include "game/paint/keycap/keycap_item.h"

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/pick_weighted.h"

namespace Game {

REGISTER_TYPE(PKB_Item_Asset, "Game.PKB_Item_Asset", Asset);

static RunStatic<Event<>> s_onUnlockChanged;
Event<>& PKB_Item_Asset::OnUnlockChanged() { return *s_onUnlockChanged; }

void PKB_Item_Asset::Describe(Fields& fields) {
  fields("_displayName", _displayName);
  fields("_icon", _icon);
  fields("_model", _model);
  fields("_rank", _rank);
  fields("_moneyPerStep", _moneyPerStep);
  fields("_weight", _weight);
  fields("_affectedByLuck", _affectedByLuck);
  fields("_maxCountOnField", _maxCountOnField);
  fields("_scale", _scale);
  fields("_offset", _offset);
  fields("_rotation", _rotation);
}

// A weight of 10000 with a luck of 0.5 gives 15000; a keycap that luck doesn't affect stays at
// 10000 and so becomes relatively rarer.
double PKB_Item_Asset::GetFinalWeight(double luck) const {
  return _affectedByLuck ? _weight + _weight * luck : _weight;
}

bool PKB_Item_Asset::IsUnlocked() const { return Data_PaintKeyboard::GetItem(Key()).Value(); }

void PKB_Item_Asset::Unlock() {
  if (IsUnlocked()) return;
  Data_PaintKeyboard::GetItem(Key()).SetValue(true);
  Data_PaintKeyboard::Save();
  // Comes after the value is set, so listeners find the keycap unlocked; a repeated Unlock returns
  // early and raises nothing.
  OnUnlockChanged().Raise();
}

// An empty entry weighs 0, so it adds nothing to the total.
static double WeightOf(const Shared<PKB_Item_Asset>& item, float luck) {
  return item ? item->GetFinalWeight(luck) : 0;
}

Shared<PKB_Item_Asset> PKB_Item_RNG::RollItem(float luck) {
  const auto* won = PickWeighted(Factory_PaintKeyboard::Items(),
                                 [luck](const auto& item) { return WeightOf(item, luck); });
  return won ? *won : nullptr;
}

double PKB_Item_RNG::RollsFor(const PKB_Item_Asset& item, float luck) {
  double total = 0;
  for (const Shared<PKB_Item_Asset>& each : Factory_PaintKeyboard::Items())
    total += WeightOf(each, luck);
  // The inverse of the chance: with weights of 9900 and 100, the second takes 100 rolls on
  // average.
  return total / item.GetFinalWeight(luck);
}

}  // namespace Game
