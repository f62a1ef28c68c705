/*
 * Shows upgrades as lines in a popup, sells them, and opens that popup when the player enters a
 * zone. The base entry wires the button and the money listener and fills the texts, while the
 * derived item decides what is on sale. An item describes its sale in one Offer, built afresh from
 * the saved level each time, so the texts, the price check and the purchase agree. A change of
 * money updates only the button; the texts are rebuilt when the entry is enabled or clicked.
 */
#include "game/paint/upgrade/upgrade_entry.h"

#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/paint_tutorial.h"
#include "game/paint/paint_upgrade.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/localize_text_format.h"

namespace Game {

// The base PKB_Upgrade_Entry is not registered here; with its pure virtual methods it cannot be
// created by itself.
REGISTER_TYPE(PKB_Upgrade_Item, "Game.PKB_Upgrade_Item", Component);
REGISTER_TYPE(PKB_Upgrade_Zone, "Game.PKB_Upgrade_Zone", MonoCached);

using Data = Data_PaintKeyboard;
using Factory = Factory_PaintKeyboard;

// ---- Any upgrade

void PKB_Upgrade_Entry::Describe(Fields& fields) {
  fields("_txtName", _txtName);
  fields("_txtLevel", _txtLevel);
  fields("_txtPrice", _txtPrice);
  fields("_btnUpgrade", _btnUpgrade);
}

void PKB_Upgrade_Entry::OnCreate() {
  if (_btnUpgrade) _btnUpgrade->OnClick.Add(this, &PKB_Upgrade_Entry::OnClickUpgrade);
  PKB_Upgrade::Money().OnValueChanged.Add(this, &PKB_Upgrade_Entry::OnMoneyChanged);
}

// Each text is optional, so a layout may leave some out. The level text gets its raw content
// first, and its wording only if a Localize_Text_Format is attached to it.
void PKB_Upgrade_Entry::Show(const std::string& nameKey, const std::string& levelKey,
                             const std::string& level, const std::string& price) {
  if (_txtName) _txtName->SetKey(nameKey);
  if (_txtLevel) {
    _txtLevel->SetContent(level);
    if (auto format = _txtLevel->Get<Localize_Text_Format>()) format->SetKey(levelKey);
  }
  if (_txtPrice) _txtPrice->SetContent(price);
}

// ---- Upgrades for painting

void PKB_Upgrade_Item::Describe(Fields& fields) {
  // Without this call the texts and the button of the base would not be described for an item.
  PKB_Upgrade_Entry::Describe(fields);
  fields("_type", _type);
  fields("_walkSpeedNameKey", _walkSpeedNameKey);
  fields("_walkSpeedLevelKey", _walkSpeedLevelKey);
  fields("_paintTankNameKey", _paintTankNameKey);
  fields("_paintTankLevelKey", _paintTankLevelKey);
  fields("_workerSpeedNameKey", _workerSpeedNameKey);
  fields("_workerSpeedLevelKey", _workerSpeedLevelKey);
  fields("_rollerSizeNameKey", _rollerSizeNameKey);
  fields("_rollerSizeLevelKey", _rollerSizeLevelKey);
}

void PKB_Upgrade_Item::OnEnable() {
  // Refreshes the line first, so the tutorial is handed a button whose state is already current.
  PKB_Upgrade_Entry::OnEnable();
  PKB_Tutorial::NotifyUpgradeItemShown(_type, Button());
}

// Pairs each type with its keys, saved level, price and purchase function. At level 3 the offer
// shows the values of levels 3 and 4 and the price for level 3, the same price that the purchase
// then charges.
PKB_Upgrade_Item::Offer PKB_Upgrade_Item::NextLevel() const {
  auto offer = [](const std::string& name, const std::string& levelKey, int level, auto&& shown,
                  double (*price)(int), bool (*buy)()) -> Offer {
    return {name, levelKey, shown(level), shown(level + 1), price(level), buy};
  };
  auto faster = [](const Factory::Speed& speed) {
    // Captures the speed by value, because the returned function outlives the reference parameter.
    return [speed](int level) { return std::to_string(speed.DisplayAt(level)); };
  };
  auto capacity = [](int level) {
    const Shared<PKB_Ink_Can_Asset>& can = Factory::CanConfig();
    // Without a can asset the capacity reads 0, so the line can still be shown.
    return std::to_string(can ? ToInt(RoundToEven(can->GetCapacity(level))) : 0);
  };
  auto size = [](int level) {
    return "x" + NumberText::Format(Factory::RollSizeScale(level), "0.0");
  };
  switch (_type) {
    case PKB_Upgrade_Item_Type::WalkSpeed:
      return offer(_walkSpeedNameKey, _walkSpeedLevelKey, Data::WalkSpeedLevel().Value(),
                   faster(Factory::WalkSpeed()), &Factory::WalkSpeedUpgradePrice,
                   &PKB_Upgrade::TryUpgradeWalkSpeed);
    case PKB_Upgrade_Item_Type::PaintTank:
      return offer(_paintTankNameKey, _paintTankLevelKey, Data::CanLevel().Value(), capacity,
                   &Factory::PaintTankUpgradePrice, &PKB_Upgrade::TryUpgradePaintTank);
    case PKB_Upgrade_Item_Type::WorkerSpeed:
      return offer(_workerSpeedNameKey, _workerSpeedLevelKey, Data::WorkerSpeedLevel().Value(),
                   faster(Factory::WorkerSpeed()), &Factory::WorkerSpeedUpgradePrice,
                   &PKB_Upgrade::TryUpgradeWorkerSpeed);
    // Leaves the switch for the return below, which also serves as the result for a value outside
    // the enum.
    case PKB_Upgrade_Item_Type::RollerSize: break;
  }
  return offer(_rollerSizeNameKey, _rollerSizeLevelKey, Data::RollSizeLevel().Value(), size,
               &Factory::RollSizeUpgradePrice, &PKB_Upgrade::TryUpgradeRollerSize);
}

void PKB_Upgrade_Item::UpdateInteractable() {
  // Equality enables the button, matching TrySpend, which refuses only when there is less money
  // than the price.
  if (Button()) Button()->SetInteractable(GetCurrentPrice() <= PKB_Upgrade::Money().Value());
}

void PKB_Upgrade_Item::Refresh() {
  UpdateInteractable();
  const Offer offer = NextLevel();
  Show(offer.nameKey, offer.levelKey, offer.now + " › " + offer.next,
       Factory_Localize_Number::CompactRounded(offer.price, 2));
}

void PKB_Upgrade_Item::OnClickUpgrade() {
  const bool isBought = NextLevel().buy();
  // The payment announces the new money before the level rises, so the button was judged by the
  // old price. With 150 money, a price of 60 and a next price of 100, 90 is left: enough for 60,
  // but not for 100. Refreshing here corrects that, and does no harm after a failed purchase.
  Refresh();
  if (isBought) PKB_Tutorial::NotifyUpgradeBought(_type);
}

// ---- Where they are sold

void PKB_Upgrade_Zone::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_popupPrefab", _popupPrefab);
}

void PKB_Upgrade_Zone::OnTriggerEnterFunc(Ref<Character> character) {
  // Other characters walk through without effect. A popup that is still open blocks a second one
  // when the player leaves and comes back.
  if (!character->IsPlayer() || !_popupPrefab || _popup) return;
  GameStatic::Player()->OpenAtPlace(
      [this] { _popup = Parlex::PopupManager::Create(_popupPrefab); });
}

}  // namespace Game
