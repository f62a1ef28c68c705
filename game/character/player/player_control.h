#pragma once

#include "engine/input/input.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer_event.h"
#include "game/character/motor/character_kc_input.h"

namespace Game {

class Player;

// Turns keys, the mouse and the controls on the screen into what the character wants to do and
// where the camera looks. While it is disabled the character stands still.
class PlayerControl : public Component {
 public:
  void Describe(Fields& fields) override { fields("_lookSensitive", _lookSensitive); }
  void OnCreate() override;
  void OnStart() override;
  void OnInput() override { HandleCharacterInput(); }
  void OnLateUpdate() override { HandleCameraInput(); }
  void OnFocus(bool) override { _input.Reset(); }
  void OnDisable() override;
  // Keys that are still held walk on in the next scene.
  void OnDestroy() override { Input::RecallWalkingKeys(); }

  void ForgetHeldKeys();  // keys and the stick steer again when they are pressed anew

 private:
  // A press makes the player jump in its first frame only; a jetpack flies as long as it is held.
  enum class Press { None, New, Used };

  void HandleCharacterInput();
  void HandleCameraInput();
  Vec2 ReadMove() const;
  void ReadAction();
  void OnActionDown() { _wasTouched = _isTouchHeld = true; }
  void OnActionUp() { _isTouchHeld = false; }
  void OnDrag(const PointerEvent& event);
  void ForgetAll();

  float _lookSensitive = 20;
  Ref<Player> _player;
  CharacterKCInputPlayer _input;

  Press _press = Press::None;
  bool _wasTouched = false;   // since the last frame
  bool _isTouchHeld = false;  // the button on the screen
  Vec2 _look{0, 0};           // inches of finger travel in this frame
};

}  // namespace Game
