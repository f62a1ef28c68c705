/*
 * Runs the tabs of the shop hub over one event. A click on a tab or on a way in posts the wanted
 * type, and in answer the tabs change their frames and the panels show or hide their roots. The
 * panel that is shown then raises ContentActivated for the lists. No selected tab is stored here,
 * so a tab or panel that subscribes after the post learns nothing of it.
 */
#include "game/economy/shop/shop_all.h"

#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/ui/image.h"
#include "game/presentation/localize/game_constants.h"

namespace Game {

REGISTER_TYPE(Shop_All, "Game.Shop_All", Parlex::MonoBase);
REGISTER_TYPE(Shop_All_Button, "Game.Shop_All_Button", Parlex::UIButtonBase);
REGISTER_TYPE(Shop_All_Tab, "Game.Shop_All_Tab", Parlex::UIButtonBase)
    .Callable("UpdateName", &Shop_All_Tab::UpdateName);
REGISTER_TYPE(Shop_All_Content, "Game.Shop_All_Content", Component);

using Parlex::StaticBus;

// ---- The way in

void Shop_All_Button::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_type", _type);
  fields("_popup", _popup);
}

void Shop_All_Button::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  if (!_popup) return;
  // An open hub is neither doubled nor switched to this button's tab; the player only gets a
  // notice.
  if (Shop_All::HasInstance())
    return Parlex::UINotificationText::Push(GameConstants::MsgShopOpening());
  Parlex::PopupManager::Create(_popup);
  StaticBus<Event_Shop_All_TabSelected>::Post({.type = _type});
}

// ---- Tabs

void Shop_All_Tab::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_type", _type);
  fields("_frameOff", _frameOff);
  fields("_frameOn", _frameOn);
}

void Shop_All_Tab::OnCreate() {
  UIButtonBase::OnCreate();
  StaticBus<Event_Shop_All_TabSelected>::Subscribe(this, &Shop_All_Tab::OnTabSelected);
}

void Shop_All_Tab::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  // The tab does not change its own frame here. It hears its own event like the others, so one
  // path serves both clicks and calls from outside.
  StaticBus<Event_Shop_All_TabSelected>::Post({.type = _type});
}

void Shop_All_Tab::OnTabSelected(const Event_Shop_All_TabSelected* event) {
  Ref<Image> image = Button() ? Button()->Get<Image>() : nullptr;
  if (image) image->SetSprite(event->type == _type ? _frameOn : _frameOff);
}

void Shop_All_Tab::UpdateName() { Owner().SetName("Tab_" + std::string(EnumText(_type))); }

// ---- Panels

static RunStatic<Event<Shop_All_Type>> s_contentActivated;

// One event serves all panels, so listeners must compare the type they get with their own.
Event<Shop_All_Type>& Shop_All_Content::ContentActivated() { return *s_contentActivated; }

void Shop_All_Content::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_type", _type);
}

void Shop_All_Content::OnCreate() {
  StaticBus<Event_Shop_All_TabSelected>::Subscribe(this, &Shop_All_Content::OnTabSelected);
}

void Shop_All_Content::OnTabSelected(const Event_Shop_All_TabSelected* event) {
  bool isShown = event->type == _type;
  if (_root) _root->SetActive(isShown);
  // Raised after the root is active, so that a list inside can scroll to its row at once. It is
  // raised again when the tab already shown is clicked, which brings the list back to the equipped
  // row.
  if (isShown) ContentActivated().Raise(_type);
}

}  // namespace Game
