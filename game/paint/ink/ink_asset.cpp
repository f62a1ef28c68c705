/*
 * Holds the looks and price of an ink, while ownership and use are looked up in
 * Factory_PaintKeyboard by Key(), the asset's name, so a renamed asset no longer matches what was
 * saved under the old name.
 */
#include "game/paint/ink/ink_asset.h"

#include "base/ui/numbers/utils_number.h"
#include "engine/core/type_registry.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/paint_upgrade.h"

namespace Game {

REGISTER_TYPE(PKB_Ink_Asset, "Game.PKB_Ink_Asset", Asset);

void PKB_Ink_Asset::Describe(Fields& fields) {
  fields("_displayName", _displayName);
  fields("_frame", _frame);
  fields("_thumbnail", _thumbnail);
  fields("_moneyPerStep", _moneyPerStep);
  fields("_color", _color);
  fields("_pattern", _pattern);
  UtilsNumber::AmountField(fields, "_unlockPriceStr", _unlockPriceStr);
}

double PKB_Ink_Asset::UnlockPrice() const {
  return UtilsNumber::ParseCompactNumber(_unlockPriceStr);
}

bool PKB_Ink_Asset::IsUnlocked() const { return Factory_PaintKeyboard::IsInkUnlocked(Key()); }
bool PKB_Ink_Asset::IsEquipped() const {
  return Factory_PaintKeyboard::EquippedInk().Get() == this;
}

// An owned ink returns before TrySpend, so it isn't charged twice, and it is granted only once the
// money has been spent.
void PKB_Ink_Asset::Unlock() {
  if (IsUnlocked() || !PKB_Upgrade::TrySpend(UnlockPrice())) return;
  Factory_PaintKeyboard::UnlockInk(Key());
}

void PKB_Ink_Asset::Equip() {
  if (IsUnlocked()) Factory_PaintKeyboard::EquipInk(Key());
}

}  // namespace Game
