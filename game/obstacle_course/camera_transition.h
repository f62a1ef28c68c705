#pragma once

#include "engine/render/camera.h"
#include "engine/tween/tween.h"

namespace Obby {

// Flies the camera to a place, stays there for a moment and, if wanted, flies back. Angles are
// degrees.
class CameraTransition : public Component {
 public:
  Sequence Play(const Transform& target, bool isReturn);
  Sequence Play(const Vec3& position, const Vec3& angles, bool isReturn);
  // Like Play, but never behind something that hides the pivot.
  Sequence PlayNoClip(const Transform& target, const Ref<Transform>& pivot, bool isReturn);
  Sequence PlayNoClip(const Vec3& position, const Vec3& angles, const Ref<Transform>& pivot,
                      bool isReturn);

  void Describe(Fields& fields) override;
  void OnDestroy() override { _sequence.Kill(); }

 private:
  void StayInSight(const Vec3& pivot);

  Ref<Camera> _camera;
  Ref<SceneObject> _objDeactiveWhenPlay;     // what else moves the camera
  float _inDuration = 2, _stopDuration = 1;  // seconds
  Ease _inEase = Ease::OutSine;
  float _collisionRadius = 0.3f, _collisionPadding = 0.2f, _minDistance = 0.5f;
  Sequence _sequence;
};

}  // namespace Obby
