#pragma once

#include <optional>

#include "base/core/components/mono_singleton.h"
#include "engine/ui/pointer_event.h"
#include "game/obstacle_course/character_kc.h"

namespace Game {
class Character_Skin;
}

namespace Obby {

class CameraManager;
class Character;
class Player_Control_Obby;
class Player_GUI_Obby;
class Player_GUI_Scale_Obby;

// The player on the obstacle course: its character, its camera and its controls.
class Player_Obby : public Parlex::MonoSingleton<Player_Obby> {
 public:
  static Ref<Obby::Character> Character();

  const Ref<Obby::CameraManager>& CameraManager() const { return _cameraManager; }
  const Ref<Player_GUI_Obby>& GUI() const { return _gui; }
  const Ref<Player_Control_Obby>& Control() const { return _control; }
  void SetEnabled(bool enabled);

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  void OnDead();
  void TakeShelter();
  void OnAdsBreakAsked(bool& isOK);
  void OnRevive();
  void OnScaleChanged(float scale);
  void OnScaleWished(float scale) { _wishedScale = scale; }
  void OnSkinLoaded(Ref<Game::Character_Skin> skin);

  Ref<Obby::Character> _character;
  Ref<Obby::CameraManager> _cameraManager;
  Ref<Player_GUI_Obby> _gui;
  Ref<Player_GUI_Scale_Obby> _guiScale;
  Ref<Player_Control_Obby> _control;
  std::optional<float> _wishedScale;  // a dead player has to wait for it
};

// Turns keys, the mouse and the controls on the screen into what the character wants to do and
// where the camera looks.
class Player_Control_Obby : public Parlex::MonoCached {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnInput() override;
  void OnLateUpdate() override;
  void OnDisable() override;  // stops the character

 private:
  void OnDrag(const PointerEvent& event);
  void OnJumpDown() { _inputJump = true; }
  Vec2 ReadMove();

  Ref<CameraManager> _cameraManager;
  Ref<Player_GUI_Obby> _playerGUI;
  Ref<Character> _character;
  Game::OrientationMethod _orientationMethod = Game::OrientationMethod::TowardsMovement;

  CharacterKCInputPlayer _input;
  bool _inputJump = false;
  Vec2 _inputLook{0, 0};  // inches of finger travel since the last frame
};

}  // namespace Obby
