#pragma once

#include "game/character/camera/camera_third_person.h"

namespace Obby {

// The camera behind the player on the obstacle course.
class CameraManager : public Parlex::MonoCached {
 public:
  const Ref<Game::CameraThirdPerson>& CameraThirdPerson() const { return _cameraThirdPerson; }
  Transform& CameraTransform() const { return _camera->GetTransform(); }

  void ResetTransform();                // behind the player again, with a cut in the next frame
  void UpdateInput(const Vec2& input);  // for the axes of the rig
  bool IsResetting() const { return _reset.IsRunning(); }

  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  Task<> ResetTransformAsync();
  void SetCameraOutline();
  void ApplyLowEndFarDistance();

  Ref<Camera> _camera;
  Ref<Game::CameraThirdPerson> _cameraThirdPerson;
  bool _useHighlightRenderer = false;
  Task<> _reset;
};

}  // namespace Obby
