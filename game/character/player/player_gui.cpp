#include "game/character/player/player_gui.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"
#include "engine/ui/joystick.h"

namespace Game {

REGISTER_TYPE(PlayerGUI, "Game.PlayerGUI", MonoCached);

void PlayerGUI::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_goMove", _goMove);
  fields("_goLook", _goLook);
  fields("_goAction", _goAction);
}

void PlayerGUI::OnCreate() {
  Parlex::PopupManager::EventPopupOpened().Add(this, &PlayerGUI::OnPopupOpened);
  Parlex::StaticBus<Event_Gameplay_UI_SetActive>::Subscribe(this, &PlayerGUI::OnGameplayUI);
}

Ref<Joystick> PlayerGUI::JoystickMove() {
  if (!_joystickMove && _goMove) _joystickMove = _goMove->GetInChildren<Joystick>(true);
  return _joystickMove;
}

void PlayerGUI::SetJumpButtonVisible(bool visible) {
  if (_goAction) _goAction->SetActive(visible);
}

void PlayerGUI::OnPopupOpened(const Ref<Parlex::Popup>& popup) {
  if (_root) _root->SetActive(false);
  if (popup) popup->OnCloseEnd.Add(this, &PlayerGUI::OnPopupClosed);
}

void PlayerGUI::OnPopupClosed() {
  if (_root && Parlex::PopupManager::Count() <= 0) _root->SetActive(true);
}

void PlayerGUI::OnGameplayUI(const Event_Gameplay_UI_SetActive* event) {
  if (_root && event->includePlayerGUI) _root->SetActive(event->isActive);
}

}  // namespace Game
