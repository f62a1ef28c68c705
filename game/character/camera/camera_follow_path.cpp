/*
 * Builds a camera flight as a Bezier tween that rounds off the corner at the second point. Follow
 * switches the free-look object off, puts the camera at the first point and calls onStart; the
 * finished tween switches free look on again and calls onComplete.
 */
#include "game/character/camera/camera_follow_path.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(CameraFollowPath, "Game.CameraFollowPath", Parlex::MonoBase);

namespace {

constexpr float kStartDelay = 1;
constexpr float kCornerCut = 10, kControl = 7.5f;  // metres

// Points that coincide give a zero vector instead of a division by zero. With only two points
// corner and end are the same, so leaving is zero.
Vec3 Direction(const Vec3& from, const Vec3& to) {
  float length = glm::length(to - from);
  return length <= 1e-5f ? Vec3(0) : (to - from) / length;
}

}  // namespace

void CameraFollowPath::Describe(Fields& fields) {
  fields("_camera", _camera);
  fields("_freeLook", _freeLook);
}

Tween CameraFollowPath::Follow(const std::vector<Vec3>& points,
                               const std::function<void()>& onStart,
                               std::function<void()> onComplete) {
  Ref<CameraFollowPath> path = Instance();
  if (!path || !path->_camera || points.size() < 2) return {};
  if (path->_freeLook) path->_freeLook->SetActive(false);
  Transform& camera = path->_camera->GetTransform();
  camera.SetPosition(points[0]);
  camera.LookAt(points[1]);
  // Runs at once, before the delay of kStartDelay seconds.
  if (onStart) onStart();

  const Vec3 &start = points[0], &corner = points[1], &end = points.back();
  Vec3 arriving = Direction(start, corner), leaving = Direction(corner, end);
  // Flying from (0, 0, 0) by (0, 0, 50) to (50, 0, 50), the curve leaves the first line at (0, 0,
  // 40) and joins the second at (10, 0, 50).
  Vec3 before = corner - arriving * kCornerCut, after = corner + leaving * kCornerCut;
  // Each row holds a point to reach, then the two control points of the curve that leads there.
  return Tween::Path(&camera, PathType::CubicBezier,
                     {before, start + arriving * kControl, before - arriving * kControl,  //
                      after, before + arriving * kControl, after - leaving * kControl,    //
                      end, after + leaving, end - leaving * kControl},
                     static_cast<float>(points.size()), {.lookAhead = 0.01f})
      .SetEase(Ease::Linear)
      .SetDelay(kStartDelay)
      .OnComplete([path, onComplete = std::move(onComplete)] {
        if (path && path->_freeLook) path->_freeLook->SetActive(true);
        if (onComplete) onComplete();
      });
}

}  // namespace Game
