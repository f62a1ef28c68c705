/*
 * Plays a camera flight as one tween sequence: switch off the given object, move and turn
 * together, pause, and perhaps play it all back. Every Play form ends in the last PlayNoClip,
 * which kills the running sequence first so that two never pull at the same camera.
 */
#include "game/obstacle_course/camera_transition.h"

#include "engine/core/type_registry.h"
#include "engine/physics/physics.h"
#include "game/obstacle_course/obby_config.h"

namespace Obby {

REGISTER_TYPE(CameraTransition, "Obby.CameraTransition", Component);

void CameraTransition::Describe(Fields& fields) {
  fields("_camera", _camera);
  fields("_objDeactiveWhenPlay", _objDeactiveWhenPlay);
  fields("_inDuration", _inDuration);
  fields("_inEase", _inEase);
  fields("_stopDuration", _stopDuration);
  fields("_collisionRadius", _collisionRadius);
  fields("_collisionPadding", _collisionPadding);
  fields("_minDistance", _minDistance);
}

Sequence CameraTransition::Play(const Transform& target, bool isReturn) {
  return Play(target.Position(), target.EulerAngles(), isReturn);
}
Sequence CameraTransition::Play(const Vec3& position, const Vec3& angles, bool isReturn) {
  return PlayNoClip(position, angles, nullptr, isReturn);
}
Sequence CameraTransition::PlayNoClip(const Transform& target, const Ref<Transform>& pivot,
                                      bool isReturn) {
  return PlayNoClip(target.Position(), target.EulerAngles(), pivot, isReturn);
}

Sequence CameraTransition::PlayNoClip(const Vec3& position, const Vec3& angles,
                                      const Ref<Transform>& pivot, bool isReturn) {
  _sequence.Kill();
  Transform& camera = _camera->GetTransform();
  // Runs on each update of the move, and corrects the position that the tween has set. Without a
  // pivot the path stays as it is.
  auto step = [this, pivot] {
    if (pivot) StayInSight(pivot->Position());
  };
  _sequence = Sequence::Make(this);
  _sequence.AppendCallback([hidden = _objDeactiveWhenPlay] {
    if (hidden) hidden->SetActive(false);
  });
  _sequence.Append(Tween::Move(camera, position, _inDuration).SetEase(_inEase).OnUpdate(step));
  _sequence.Join(Tween::Rotate(camera, angles, _inDuration).SetEase(_inEase));
  _sequence.AppendInterval(_stopDuration);
  // Yoyo plays the second loop backwards. With 2 seconds of flight and 1 of pause that makes 6 in
  // all, 2 of them standing still. Without a return the object stays switched off.
  if (isReturn)
    _sequence.SetLoops(2, TweenLoop::Yoyo).OnComplete([hidden = _objDeactiveWhenPlay] {
      if (hidden) hidden->SetActive(true);
    });
  return _sequence;
}

void CameraTransition::StayInSight(const Vec3& pivot) {
  constexpr float kSamePlace = 0.0001f;
  Transform& camera = _camera->GetTransform();
  Vec3 way = camera.Position() - pivot;
  float length = glm::length(way);
  // Dividing by a length near zero below would give no usable direction.
  if (length < kSamePlace) return;
  std::optional<RayHit> hit = Physics::SphereCast(pivot, _collisionRadius, way / length, length,
                                                  Factory_Config_Obby::LayerMaskDefault());
  // With the default values, a hit at 4 puts the camera at 3.8 from the pivot; one at 0.4 would
  // give 0.2, so the minimum of 0.5 applies.
  if (hit)
    camera.SetPosition(pivot +
                       way / length * std::max(_minDistance, hit->distance - _collisionPadding));
}

}  // namespace Obby
