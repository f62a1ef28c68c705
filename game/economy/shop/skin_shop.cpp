/*
 * Fills a shop panel with one cell per skin and keeps the cells, the large picture and the action
 * buttons in step with the selection. A click on a cell posts Event_Shop_Skin_Item_Selected; each
 * cell compares the posted skin with its own to set its highlight, and the panel stores it as
 * _selected. From there UpdateAction picks the buttons, whose handlers act on _selected. Cells
 * exist only after Init, so OnEnable and OnContentActivated check _initialized before they
 * reselect the equipped skin.
 */
#include "game/economy/shop/skin_shop.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "game/character/character.h"
#include "game/character/skin/factory_character.h"
#include "game/economy/daily/daily_login.h"
#include "game/economy/daily/factory_daily_login.h"
#include "game/economy/shop/shop_all.h"
#include "game/economy/shop/shop_scroll_focus.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_helper.h"

namespace Game {

REGISTER_TYPE(Shop_Skin, "Game.Shop_Skin", Component);
REGISTER_TYPE(Shop_Skin_Item, "Game.Shop_Skin_Item", Parlex::UIButtonBase);

using Parlex::StaticBus;

// ---- A cell

void Shop_Skin_Item::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_frameSelected", _frameSelected);
  fields("_frameEquipped", _frameEquipped);
  fields("_frameLocked", _frameLocked);
  fields("_frameUnlocked", _frameUnlocked);
  fields("_goLock", _goLock);
  fields("_imgThumbnail", _imgThumbnail);
  fields("_txtName", _txtName);
}

void Shop_Skin_Item::OnCreate() {
  UIButtonBase::OnCreate();
  StaticBus<Event_Shop_Skin_Item_Selected>::Subscribe(this, &Shop_Skin_Item::OnSelected);
  StaticBus<Event_Character_Skin_Equip>::Subscribe(this, &Shop_Skin_Item::OnSkinEquip);
}

void Shop_Skin_Item::Init(const Shared<Character_Skin_Asset>& config) {
  _config = config;
  if (_txtName) _txtName->SetContent(Factory_Localize::Get(config->SkinName()));
  UpdateGUI();
}

void Shop_Skin_Item::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  StaticBus<Event_Shop_Skin_Item_Selected>::Post({.config = _config});
}

void Shop_Skin_Item::OnSelected(const Event_Shop_Skin_Item_Selected* event) {
  _frameSelected->SetActive(event->config == _config);
}

void Shop_Skin_Item::OnSkinEquip(const Event_Character_Skin_Equip* event) {
  // An event without a character counts as the player's; changes to other characters leave the
  // cell as it is.
  if (!event->character || event->character->IsPlayer()) UpdateGUI();
}

void Shop_Skin_Item::UpdateGUI() {
  // The subscriptions start in OnCreate, so an equip event may come before Init has supplied a
  // skin.
  if (!_config) return;
  bool isUnlocked = _config->IsUnlocked();
  _imgThumbnail->SetSprite(_config->Avatar());
  _frameEquipped->SetActive(_config->IsEquipped());
  _goLock->SetActive(!isUnlocked);
  // The locked and unlocked frames may be left unset; the fields used above must be set.
  if (_frameLocked) _frameLocked->SetActive(!isUnlocked);
  if (_frameUnlocked) _frameUnlocked->SetActive(isUnlocked);
}

// ---- The panel

void Shop_Skin::Describe(Fields& fields) {
  fields("_scrollRect", _scrollRect);
  fields("_itemPrefab", _itemPrefab);
  fields("_imgThumbnail", _imgThumbnail);
  fields("_btnUnlockAds", _btnUnlockAds);
  fields("_btnDailyLoginGet", _btnDailyLoginGet);
  fields("_txtDailyLoginGet", _txtDailyLoginGet);
  fields("_btnEquip", _btnEquip);
  fields("_btnEquipped", _btnEquipped);
}

void Shop_Skin::OnCreate() {
  Shop_All_Content::ContentActivated().Add(this, &Shop_Skin::OnContentActivated);
  StaticBus<Event_Shop_Skin_Item_Selected>::Subscribe(this, &Shop_Skin::OnSelected);
  _btnUnlockAds->clicked.Add(this, &Shop_Skin::OnAdsClick);
  _btnEquip->clicked.Add(this, &Shop_Skin::OnEquipClick);
  Daily_Login::StateChanged().Add(this, &Shop_Skin::UpdateAction);
  // The gift button is optional. Without it UpdateAction shows the ads button for gifts and
  // OnAdsClick passes the click on, so only gift button wiring belongs below this return.
  if (!_btnDailyLoginGet) return;
  _btnDailyLoginGet->clicked.Add(this, &Shop_Skin::OnDailyLoginClick);
  if (!_txtDailyLoginGet) _txtDailyLoginGet = _btnDailyLoginGet->GetInChildren<::Text>(true);
}

void Shop_Skin::Init() {
  auto add = [this](const Shared<Character_Skin_Asset>& skin) {
    // Skipping null entries keeps each cell's Config() non-null, which SelectEquipped relies on
    // when it calls IsEquipped.
    if (!skin) return;
    _items.push_back(Clone(_itemPrefab, {.parent = _scrollRect->Content().Get()}));
    _items.back()->Init(skin);
  };
  for (const Shared<Character_Skin_Asset>& skin : Factory_Character::SkinVIP()) add(skin);
  for (const Shared<Character_Skin_Asset>& skin : Factory_Character::SkinNormal()) add(skin);
  _initialized = true;
  if (_items.empty()) return;
  // The first skin is a fallback for when none is equipped; otherwise SelectEquipped replaces it.
  // It gets false so that the list scrolls once, to the final selection.
  StaticBus<Event_Shop_Skin_Item_Selected>::Post({.config = _items.front()->Config()});
  SelectEquipped(false);
  ScrollToSelected();
}

void Shop_Skin::OnEnable() {
  if (_initialized) SelectEquipped(true);
}

void Shop_Skin::OnContentActivated(Shop_All_Type type) {
  if (_initialized && type == Shop_All_Type::Skin) SelectEquipped(true);
}

void Shop_Skin::SelectEquipped(bool scroll) {
  auto equipped =
      std::ranges::find_if(_items, [](const auto& item) { return item->Config()->IsEquipped(); });
  // With nothing equipped, the current selection and scroll position stay.
  if (equipped == _items.end()) return;
  StaticBus<Event_Shop_Skin_Item_Selected>::Post({.config = (*equipped)->Config()});
  if (scroll) ScrollToSelected();
}

void Shop_Skin::ScrollToSelected() {
  for (const Ref<Shop_Skin_Item>& item : _items)
    if (item->Config() == _selected)
      Shop_Scroll_Focus::FocusNextFrame(this, _scrollRect, item->GetRect(), _cancelToken);
}

void Shop_Skin::OnSelected(const Event_Shop_Skin_Item_Selected* event) {
  _selected = event->config;
  if (_selected) _imgThumbnail->SetSprite(_selected->Thumbnail());
  UpdateAction();
}

// A locked gift shows the gift button, or the ads button if there is no gift button. A locked skin
// that is neither a gift nor of type Ads shows no unlock button. An unlocked skin not yet equipped
// shows just the equip button.
void Shop_Skin::UpdateAction() {
  if (!_selected) return;
  bool isUnlocked = _selected->IsUnlocked(), isEquipped = _selected->IsEquipped();
  bool isGift = _selected->IsDailyLoginOnly();
  // Without a button of their own, gifts use the one for ads.
  bool usesAdsButton = isGift ? !_btnDailyLoginGet : _selected->UnlockType() == Currency_Type::Ads;
  _btnUnlockAds->Owner().SetActive(!isUnlocked && usesAdsButton);
  if (_btnDailyLoginGet) _btnDailyLoginGet->Owner().SetActive(!isUnlocked && isGift);
  if (_txtDailyLoginGet) _txtDailyLoginGet->SetContent(Factory_Localize::Get("GET"));
  _btnEquip->Owner().SetActive(isUnlocked && !isEquipped);
  _btnEquipped->SetActive(isEquipped);
}

// ---- What can be done

void Shop_Skin::OnAdsClick() {
  if (!_selected || _selected->IsUnlocked()) return;
  if (_selected->IsDailyLoginOnly()) return OnDailyLoginClick();
  // The result arrives through a callback, which holds the skin chosen at the click, so that one
  // is unlocked even if the selection has moved on. If the panel is gone by then, the unlock still
  // happens and just the button refresh is skipped.
  AdsHelper::ShowRewarded(
      [panel = Ref<Shop_Skin>(this), skin = _selected](bool isEarned) {
        if (!isEarned) return Parlex::UINotificationText::Push(GameConstants::MsgWatchAdsFail());
        skin->Unlock();
        if (panel) panel->UpdateAction();
      },
      AdsPlacement::Shop_Skin_Item_Unlock);
}

void Shop_Skin::OnDailyLoginClick() {
  if (_selected && _selected->IsDailyLoginOnly() && !_selected->IsUnlocked())
    Factory_DailyLogin::ShowPopup(_selected);
}

void Shop_Skin::OnEquipClick() {
  if (!_selected) return;
  _selected->Equip();
  UpdateAction();
}

}  // namespace Game
