/*
 * Lists a view with CameraViews while it is enabled and, unless a subclass overrides Place, gives
 * the pose of its own transform.
 */
#include "engine/camera/camera_view.h"

#include "engine/camera/camera_views.h"
#include "engine/core/type_registry.h"
#include "engine/scene/transform.h"

REGISTER_TYPE(CameraView, "CameraView", Component);

void CameraLens::Describe(Fields& fields) {
  fields("fieldOfView", fieldOfView);
  fields("nearClip", nearClip);
  fields("farClip", farClip);
}

void CameraView::Describe(Fields& fields) {
  Component::Describe(fields);
  fields("lens", _lens);
}

void CameraView::OnEnable() { CameraViews::Add(*this); }
void CameraView::OnDisable() { CameraViews::Remove(*this); }

// Reads the transform anew at each call, so a view whose object moves takes the camera along.
std::optional<CameraPose> CameraView::Place(float) {
  return CameraPose{GetTransform().Position(), GetTransform().Rotation(), _lens};
}
