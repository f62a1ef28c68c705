/*
 * Shrinks a target while it is pressed and lets it grow back, in two ways. PressScale, which
 * UIPressTweenA drives, keeps one tween and plays it forwards or backwards, so a change of
 * direction goes on from the scale reached. UIPressTweenB stops its tween and makes a new one at
 * each change, measured against the scale its target had on creation.
 */
#include "base/ui/widgets/press_tweens.h"

#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"

namespace Parlex {

REGISTER_TYPE(UIPressTweenA, "Parlex.Utilities.UI.UIPressTweenA")
    .Callable("ScaleUp", &UIPressTweenA::ScaleUp)
    .Callable("ScaleDown", &UIPressTweenA::ScaleDown);
REGISTER_TYPE(UIPressTweenB, "Parlex.Utilities.UI.UIPressTweenB");

const Tween& PressScale::Built(Transform& target) {
  if (_tween.IsAlive()) return _tween;
  // With the default scale {1, 0.9} and speed 1 this gives 0.1 seconds. A speed of zero or less
  // gives 0 instead of a division by zero.
  float duration = speed > 0 ? std::abs(scale.x - scale.y) / speed : 0;
  // Without auto-kill the finished tween stays alive, so a release can play it backwards.
  _tween =
      Tween::Scale(target, scale.y, duration).From(Vec3(scale.x)).SetAutoKill(false).SetUnscaled();
  _tween.Rewind();
  return _tween;
}

void PressScale::Press(Transform& target) {
  _isDown = true;
  ScaleUp(target);
}

void PressScale::Release(Transform& target) {
  _isDown = false;
  ScaleDown(target);
}

void PressScale::Slide(Transform& target, bool isOn) {
  if (!_isDown) return;
  if (isOn)
    ScaleUp(target);
  else
    ScaleDown(target);
}

void PressScale::End() {
  _isDown = false;
  // The rewind must come before the kill: it puts the target back at the released scale. After the
  // kill, Built makes a new tween for the next press.
  _tween.Rewind();
  _tween.Kill();
}

void UIPressTweenA::Describe(Fields& fields) {
  fields("_target", _target);
  fields("_scaleValue", _press.scale);
  fields("_scaleSpeed", _press.speed);
}

void UIPressTweenA::OnCreate() {
  if (!_target) _target = &GetTransform();
}

void UIPressTweenB::Describe(Fields& fields) {
  fields("_target", _target);
  fields("_scaleThreshold", _scaleThreshold);
  fields("_duration", _duration);
}

void UIPressTweenB::OnCreate() {
  if (!_target) _target = &GetTransform();
  _startScale = _target->LocalScale();
}

void UIPressTweenB::OnDisable() {
  _tween.Stop();
  if (_target) _target->SetLocalScale(_startScale);
  _isDown = false;
}

void UIPressTweenB::ScaleTo(float percent) {
  _tween.Stop();
  _tween = TweenHandle::Tuned(Tween::Scale(_target, _startScale * percent, _duration),
                              {.ease = Ease::OutQuad, .unscaled = true});
}

void UIPressTweenB::OnPointerDown(const PointerEvent&) {
  if (!_button) _button = Get<Button>();
  // Returning before _isDown is set also keeps the later enter, up and exit events without effect.
  if (_button && !_button->CanBeClicked()) return;
  _isDown = true;
  ScaleTo(_scaleThreshold);
}

void UIPressTweenB::OnPointerEnter(const PointerEvent&) {
  if (_isDown) ScaleTo(_scaleThreshold);
}

void UIPressTweenB::EndPress() {
  if (std::exchange(_isDown, false)) ScaleTo(1);
}

}  // namespace Parlex
