#pragma once

#include "base/core/components/mono_singleton.h"
#include "game/character/camera/camera_third_person.h"
#include "game/character/character_events.h"

namespace Game {

// The cameras of a scene in which the player walks about.
class CameraManager : public Parlex::MonoSingleton<CameraManager> {
 public:
  // Without a manager in the scene these return none or do nothing.
  static Ref<Game::CameraThirdPerson> CameraThirdPerson();
  static Ref<Camera> Main();  // without a manager: any main camera
  // How opaque a thing should be: gone if it would fill the picture, half if it hides the player.
  static float ShareShown(const Bounds& body);
  static void SetCameraGachaActive(bool active);
  static void Follow(const Ref<Transform>& target);
  static void SetCameraOutline();

  Transform& CameraTrans() const { return _camera->GetTransform(); }
  void UpdateInput(float x, float y, float z);
  void FollowPlayer();  // jumps behind the player's back
  void SetPositionAndRotation(const Vec3& position, const Quat& rotation);  // two frames later
  bool IsPlacing() const;  // the picture still shows the old direction
  void ApplyLowEndPostProcessing();

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;

 private:
  void OnRevive(const Event_Character_Revive* event);
  void OnReset(const Event_Camera_Reset*) { FollowPlayer(); }
  void OnGachaOpen(const Event_Gacha_Box_Open*) { SetCameraGachaActive(true); }
  void OnGachaEnd(const Event_Gacha_Box_Open_End*) { SetCameraGachaActive(false); }
  Task<> Place(Vec3 position, Quat rotation);

  Ref<Camera> _camera;
  Ref<Game::CameraThirdPerson> _cameraThirdPerson;
  Ref<SceneObject> _cameraGacha;
  Vec3 _offset{0, 10, -20};  // from the player, in its own axes
  Task<> _placing;
};

}  // namespace Game
