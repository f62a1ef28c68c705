/*
 * Two buttons around a popup: one closes the popup it belongs to, after growing into view with a
 * delay, the other creates a popup from a template.
 */
#include "base/ui/popup/popup_buttons.h"

#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(PopupButtonNoThanks, "Parlex.UIPopup.PopupButtonNoThanks", UIButtonBase);
REGISTER_TYPE(PopupButtonOpen, "Parlex.UIPopup.PopupButtonOpen", UIButtonBase);

void PopupButtonNoThanks::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_popup", _popup);
  fields("_delay", _delay);
  fields("_scaleDuration", _scaleDuration);
  fields("_ease", _ease);
  fields("_eventOnClick", _eventOnClick);
}

void PopupButtonNoThanks::OnCreate() {
  UIButtonBase::OnCreate();
  if (!_popup) _popup = GetInParents<Popup>(true);
  Transform& scaled = Button() ? Button()->GetTransform() : GetTransform();
  scaled.SetLocalScale(Vec3(0));
  float opening = _popup ? _popup->OpenDuration() : 0;
  // The delay counts from creation. With an opening of 0.1, a _delay of 0.5 and a _scaleDuration
  // of 0.25 it starts to grow at 0.6 seconds and is full size at 0.85.
  Tween::Scale(scaled, 1, _scaleDuration).SetEase(_ease).SetDelay(opening + _delay);
}

void PopupButtonNoThanks::Button_OnClick() {
  if (_wasClicked) return;
  // Set before the handlers run, so a click raised from one of them does nothing.
  _wasClicked = true;
  UIButtonBase::Button_OnClick();
  if (Ref<::Button> button = Button()) button->SetInteractable(false);
  _eventOnClick.Raise();
  ActionOnClick.Raise();
  if (_popup) _popup->Close();
}

void PopupButtonOpen::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_popup", _popup);
}

Ref<Popup> PopupButtonOpen::SpawnPopup() {
  Ref<Popup> popup = PopupManager::Create(_popup);
  // The popup is empty if Create refused, so handlers have to check it.
  eventSpawnPopup.Raise(popup);
  HandleSpawnPopup(popup);
  return popup;
}

void PopupButtonOpen::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  SpawnPopup();
}

}  // namespace Parlex
