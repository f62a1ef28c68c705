#pragma once

#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace Game {

// A button that shakes, and has a red dot, while something waits behind it.
class InvitingButton : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDisable() override { StopShake(); }

 protected:
  virtual void Refresh() = 0;  // called again after each shake and at midnight

  const Ref<RectTransform>& ShakeTarget() const { return _shakeTarget; }
  float RestDuration() const { return _restDuration; }
  void ShowDot(bool isShown);
  void PlayShake(float restDuration);
  void StopShake();

 private:
  void EnsureDot();

  Ref<RectTransform> _shakeTarget;    // its own rectangle when not set
  Ref<SceneObject> _notificationDot;  // made when not set
  float _shakeDuration = 0.8f, _shakeAngle = 14, _restDuration = 1.2f;
  Sequence _shakeSequence;
  Quat _baseRotation{1, 0, 0, 0};
};

}  // namespace Game
