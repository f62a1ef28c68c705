/*
 * Builds one row for each ink and keeps its buttons in step with money, ownership and the ink in
 * use. The list clones a row and hands it its ink through Init; until then _config is null and the
 * refresh methods do nothing. Afterwards events drive the row: money and equipping touch only the
 * buttons, while a change of language redraws the texts too. Clicks go to the ink asset, which
 * checks ownership and takes the payment.
 */
#include "game/paint/ink/ink_shop.h"

#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/paint_tutorial.h"
#include "game/paint/paint_upgrade.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"

namespace Game {

REGISTER_TYPE(PKB_Ink_Shop, "Game.PKB_Ink_Shop", Component);
REGISTER_TYPE(PKB_Ink_Shop_Item, "Game.PKB_Ink_Shop_Item", Component);

// ---- The list

void PKB_Ink_Shop::Describe(Fields& fields) {
  fields("_scrollRect", _scrollRect);
  fields("_itemPrefab", _itemPrefab);
}

void PKB_Ink_Shop::OnStart() {
  for (const Shared<PKB_Ink_Asset>& ink : Factory_PaintKeyboard::Inks())
    if (Ref<SceneObject> item = Clone(_itemPrefab, {.parent = _scrollRect->Content().Get()}))
      item->Get<PKB_Ink_Shop_Item>()->Init(this, ink);
}

// ---- An ink

void PKB_Ink_Shop_Item::Describe(Fields& fields) {
  fields("_frame", _frame);
  fields("_txtName", _txtName);
  fields("_txtStep", _txtStep);
  fields("_txtPrice", _txtPrice);
  fields("_icon", _icon);
  fields("_btnUnlock", _btnUnlock);
  fields("_btnEquip", _btnEquip);
  fields("_goEquipped", _goEquipped);
}

void PKB_Ink_Shop_Item::OnCreate() {
  if (_btnUnlock) _btnUnlock->OnClick.Add(this, &PKB_Ink_Shop_Item::OnUnlock);
  if (_btnEquip) _btnEquip->OnClick.Add(this, &PKB_Ink_Shop_Item::OnEquip);
  PKB_Upgrade::Money().OnValueChanged.Add(this, &PKB_Ink_Shop_Item::OnMoneyChanged);
  Data_PaintKeyboard::InkEquipped().OnValueChanged.Add(this, &PKB_Ink_Shop_Item::OnInkEquipped);
  Locales::SelectedChanged().Add(this, &PKB_Ink_Shop_Item::UpdateGUI);
}

void PKB_Ink_Shop_Item::Init(const Ref<PKB_Ink_Shop>& shop, const Shared<PKB_Ink_Asset>& ink) {
  _shop = shop;
  _config = ink;
  // An OnEnable before this point had no _config and returned, so its work is done here.
  OnEnable();
}

void PKB_Ink_Shop_Item::OnEnable() {
  if (!_config) return;
  UpdateGUI();
  if (!_config->IsUnlocked())
    PKB_Tutorial::NotifyPaintShopItemShown(_btnUnlock, _shop->ScrollRect());
}

void PKB_Ink_Shop_Item::UpdateGUI() {
  if (!_config) return;
  auto show = [](const Ref<::Text>& text, const std::string& content) {
    if (text) text->SetContent(content);
  };
  if (_frame && _config->Frame()) _frame->SetSprite(_config->Frame());
  if (_icon) _icon->SetSprite(_config->Thumbnail());
  show(_txtName, Factory_Localize::Get(_config->DisplayName()));
  show(_txtStep, GameConstants::MsgPaintInkMoneyPerStep(_config->MoneyPerStep()));
  show(_txtPrice, Factory_Localize_Number::Format(_config->UnlockPrice(), 2));
  UpdateButton();
}

void PKB_Ink_Shop_Item::UpdateButton() {
  if (!_config) return;
  // One of the three shows at a time: unlock while locked, equip when owned but not in use, the
  // mark when owned and in use.
  const bool isUnlocked = _config->IsUnlocked(), isEquipped = _config->IsEquipped();
  if (_btnUnlock) {
    _btnUnlock->Owner().SetActive(!isUnlocked);
    // At a price of 500, a balance of 499 leaves the button visible but disabled.
    _btnUnlock->SetInteractable(PKB_Upgrade::Money().Value() >= _config->UnlockPrice());
  }
  if (_btnEquip) _btnEquip->Owner().SetActive(isUnlocked && !isEquipped);
  if (_goEquipped) _goEquipped->SetActive(isUnlocked && isEquipped);
}

void PKB_Ink_Shop_Item::OnUnlock() {
  // When money is short Unlock changes nothing and Equip then does nothing either, so no check is
  // needed in between. Payment comes before the ink is granted, so a refresh set off by the money
  // still sees it locked; hence the UpdateButton below.
  _config->Unlock();
  _config->Equip();
  UpdateButton();
  if (_config->IsUnlocked()) PKB_Tutorial::NotifyPaintBought();
}
void PKB_Ink_Shop_Item::OnEquip() { _config->Equip(); }

}  // namespace Game
