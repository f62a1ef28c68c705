#pragma once

#include "game/character/player/player_component.h"
#include "game/shell/events/shell_events.h"

class Joystick;

namespace Parlex {
class Popup;
}

namespace Game {

// The player's controls on the screen. They are away while a popup is open.
class PlayerGUI : public Player_Component {
 public:
  const Ref<SceneObject>& GoMove() const { return _goMove; }
  const Ref<SceneObject>& GoLook() const { return _goLook; }
  const Ref<SceneObject>& GoAction() const { return _goAction; }
  Ref<Joystick> JoystickMove();
  void SetJumpButtonVisible(bool visible);

  // stand-in: the buttons of jetpack, carpet and attack
  void SetJump() {}
  void SetJetpack() {}
  void SetButtonAttackEnabled(bool) {}
  void UpdateBtnCarpet() {}
  void SetCarpetFuel(float) {}
  void SetCarpetFuelVisible(bool) {}
  void SetCarpetCooldownProgress(float, bool) {}

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnPopupOpened(const Ref<Parlex::Popup>& popup);
  void OnPopupClosed();
  void OnGameplayUI(const Event_Gameplay_UI_SetActive* event);

  Ref<SceneObject> _root;  // all that hides
  Ref<SceneObject> _goMove, _goLook, _goAction;
  Ref<Joystick> _joystickMove;
};

}  // namespace Game
