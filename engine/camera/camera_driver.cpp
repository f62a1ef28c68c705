/*
 * Moves the camera to the pose that CameraViews hands to Drive after the views are placed, at once
 * or by blending from the pose shown last. It is listed with CameraViews only while enabled, and
 * Show alone writes the transform and the lens.
 */
#include "engine/camera/camera_driver.h"

#include "engine/camera/camera_views.h"
#include "engine/core/type_registry.h"
#include "engine/render/camera.h"

REGISTER_TYPE(CameraDriver, "CameraDriver", Component);

void CameraDriver::Describe(Fields& fields) {
  Component::Describe(fields);
  fields("blendTime", _blendTime);
}

void CameraDriver::OnEnable() { CameraViews::Add(*this); }
void CameraDriver::OnDisable() {
  CameraViews::Remove(*this);
  _view = nullptr;
}

void CameraDriver::Drive(const Ref<CameraView>& view, const std::optional<CameraPose>& pose,
                         float delta) {
  bool follows = _view.Id() != 0;  // also one that has been destroyed
  if (!view) {
    _view = nullptr;
    return;
  }
  // A new view without a pose is not taken on yet, so its blend starts with its first pose.
  if (!pose) return;
  if (_view != view) {
    // Starts from what is shown, so a change in mid-blend does not jump.
    _from = _shown;
    _blendLength = follows ? _blendTime : 0;
    _blendPassed = CameraViews::ChangedInThisFrame() ? 0 : delta;
    _view = view;
  } else if (IsBlending()) {
    _blendPassed += delta;
  }
  // Also keeps a blend length of 0 out of the division below.
  if (!IsBlending()) return Show(*pose);
  float share = SmoothStep(0, 1, static_cast<float>(_blendPassed / _blendLength));
  Show({Lerp(_from.position, pose->position, share),
        Slerp(_from.rotation, pose->rotation, share),
        {Lerp(_from.lens.fieldOfView, pose->lens.fieldOfView, share),
         Lerp(_from.lens.nearClip, pose->lens.nearClip, share),
         Lerp(_from.lens.farClip, pose->lens.farClip, share)}});
}

void CameraDriver::Show(const CameraPose& pose) {
  _shown = pose;
  GetTransform().SetPositionAndRotation(pose.position, pose.rotation);
  if (Ref<Camera> camera = Get<Camera>()) {
    camera->SetFieldOfView(pose.lens.fieldOfView);
    camera->SetNear(pose.lens.nearClip);
    camera->SetFar(pose.lens.farClip);
  }
}
