/*
 * Adjusts the third-person camera to the device at the start, passes input on to it and puts it
 * back behind the character on request. That reset holds the free look at once but places the
 * camera a frame later, and IsResetting covers the time between.
 */
#include "game/obstacle_course/camera_manager.h"

#include "engine/core/type_registry.h"
#include "game/presentation/device/device.h"
#include "game/shell/device/device_policy.h"

namespace Obby {

REGISTER_TYPE(CameraManager, "Obby.CameraManager", Parlex::MonoCached);

void CameraManager::Describe(Fields& fields) {
  fields("_camera", _camera);
  fields("_cameraThirdPerson", _cameraThirdPerson);
  fields("_useHighlightRenderer", _useHighlightRenderer);
}

void CameraManager::OnStart() {
  SetCameraOutline();
  ApplyLowEndFarDistance();
}

void CameraManager::SetCameraOutline() {
  constexpr int kWithHighlights = 1;
  if (_useHighlightRenderer && _camera && Game::Device::UseOutlineEffect())
    _camera->SetRendererIndex(kWithHighlights);
}

void CameraManager::ApplyLowEndFarDistance() {
  if (Game::Device::IsLowEnd())
    _cameraThirdPerson->SetFarClip(Game::DevicePolicy::LowEndCameraFar());
}

void CameraManager::UpdateInput(const Vec2& input) {
  _cameraThirdPerson->UpdateInput(input.x, input.y, 0);
}

void CameraManager::ResetTransform() {
  _cameraThirdPerson->FreeLook()->Hold();
  _reset = ResetTransformAsync();
}

Task<> CameraManager::ResetTransformAsync() {
  const Vec3 kBehind{0, 10, -20};
  co_await WaitNextFrame();
  // Read after the wait, so a move made in the meantime counts. For an unturned, unscaled target
  // at (5, 0, 5) the camera goes to (5, 10, -15).
  const Transform& point = *_cameraThirdPerson->FollowTrans();
  _cameraThirdPerson->FreeLook()->ForceCamera(point.PointToWorld(kBehind), point.Rotation());
}

}  // namespace Obby
