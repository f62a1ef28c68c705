/*
 * Turns keys, stick, touch button and drags into input for the character and the camera. Pointer
 * events and keys are gathered in fields, and the two Handle methods use them up when called. One
 * press moves from New to Used to None, which lets a jump happen once while a jetpack burns as
 * long as the button is held.
 */
#include "game/character/player/player_control.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "base/ui/widgets/ui_pointer.h"
#include "engine/core/type_registry.h"
#include "engine/scene/device_info.h"
#include "engine/ui/joystick.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/character.h"
#include "game/character/parts/character_effect.h"
#include "game/character/player/player.h"
#include "game/character/player/player_gui.h"
#include "game/shell/loading/scene_change.h"

namespace Game {

REGISTER_TYPE(PlayerControl, "Game.PlayerControl", Component);

void PlayerControl::OnCreate() { _player = Get<Player>(); }

void PlayerControl::OnStart() {
  using Parlex::UIPointerClick, Parlex::UIPointerDrag;
  _player->Character()->EventDead().Add(this, &PlayerControl::ForgetAll);
  if (!_player->GUI()) return;
  if (const Ref<SceneObject>& area = _player->GUI()->GoLook()) {
    area->Get<UIPointerDrag>()->EventDrag.Add(this, &PlayerControl::OnDrag);
  }
  if (const Ref<SceneObject>& button = _player->GUI()->GoAction()) {
    Ref<UIPointerClick> press = button->Get<UIPointerClick>();
    press->EventDown.Add(this, &PlayerControl::OnActionDown);
    press->EventUp.Add(this, &PlayerControl::OnActionUp);
  }
}

void PlayerControl::OnDisable() {
  ForgetAll();
  // The controller keeps the last input it was given, so it has to receive the emptied one, or the
  // character might walk on.
  if (_player && _player->Character() && _player->Character()->Controller())
    _player->Character()->Controller()->SetInputs(_input);
}

void PlayerControl::ForgetAll() {
  _input.Reset();
  _press = Press::None;
  _wasTouched = _isTouchHeld = false;
  _look = {0, 0};
}

void PlayerControl::ForgetHeldKeys() {
  Input::ForgetWalkingKeys();
  if (_player->GUI() && _player->GUI()->JoystickMove()) _player->GUI()->JoystickMove()->LetGo();
}

Vec2 PlayerControl::ReadMove() const {
  Vec2 move{Input::Axis("Horizontal"), Input::Axis("Vertical")};
  Ref<Joystick> stick = _player->GUI() ? _player->GUI()->JoystickMove() : nullptr;
  // The stick replaces the keys only while it is pushed.
  if (stick && stick->Direction() != Vec2(0)) move = stick->Direction();
  const Ref<Character_Effect>& effect = _player->Character()->Effect();
  // Poison turns both axes round, for keys and stick alike.
  return effect && effect->IsEffectActive(Effect_Type::Poison) ? -move : move;
}

// A new press wins over a held one. The press ends only when both the space key and the touch
// button are up.
void PlayerControl::ReadAction() {
  if (Input::WentDown(KeyCode::Space) || _wasTouched) {
    _press = Press::New;
    const Ref<Character>& character = _player->Character();
    if (character->Controller()->IsFlyCarpetEnabled() && character->IsAbleToAct())
      _player->SetModeCarpetEnabled(false);  // the same press jumps off it
  } else if (!Input::IsHeld(KeyCode::Space) && !_isTouchHeld) {
    _press = Press::None;
  }
  _wasTouched = false;
}

void PlayerControl::HandleCharacterInput() {
  const Ref<Character>& character = _player->Character();
  if (!character || !character->Controller()) return;
  Vec2 move{0, 0};
  // Input is emptied but still handed over below, so the character stops instead of keeping its
  // last direction.
  if (Parlex::PopupManager::Count() > 0 || IsSceneChanging()) {  // neither of them blocks keys
    ForgetAll();
  } else {
    const Ref<CameraManager>& camera = _player->CameraManager();
    // While the camera is being placed, walking is off but the action button still works.
    if (!camera || !camera->IsPlacing()) move = ReadMove();
    ReadAction();
  }

  _input.moveAxisForward = move.y;
  _input.moveAxisRight = move.x;
  bool flies = character->IsBoosterEnabled(Booster_Type::JetPack);
  _input.jetpackDown = flies && _press != Press::None;
  _input.jumpDown = !flies && _press == Press::New;
  // With Space held over three calls, jumpDown is true, false, false and jetpackDown, with the
  // booster on, is true each time.
  if (_press == Press::New) _press = Press::Used;
  if (_player->CameraManager())
    _input.cameraRotation = _player->CameraManager()->CameraTrans().Rotation();
  character->Controller()->SetInputs(_input);
}

void PlayerControl::HandleCameraInput() {
  Vec2 look{Input::Axis("HorizontalArrow"), Input::Axis("VerticalArrow")};
  if (_look != Vec2(0)) look = _look;
  // A drag is used once, or the camera would go on turning after the finger rests.
  _look = {0, 0};
  if (_player->CameraManager())
    _player->CameraManager()->UpdateInput(look.x * _lookSensitive, look.y * _lookSensitive, 0);
}

void PlayerControl::OnDrag(const PointerEvent& event) {
  float dpi = DeviceInfo::Facts().dotsPerInch;
  // Dividing by the density makes the same finger movement turn the camera equally on different
  // screens: 48 at 96 dots per inch gives 0.5. An unknown density counts as 96.
  _look = event.delta / (dpi > 0 ? dpi : 96);
}

}  // namespace Game
