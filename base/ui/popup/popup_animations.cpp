/*
 * Supplies the tweens from which a popup builds its opening: a backdrop, a fade and a scaling.
 * Fade and scale first put their target into its start state, from which the opening runs and to
 * which closing, the same sequence backwards, returns.
 */
#include "base/ui/popup/popup_animations.h"

#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(PopupAnimationBackground, "Parlex.UIPopup.PopupAnimationBackground", PopupAnimation);
REGISTER_TYPE(PopupAnimationFade, "Parlex.UIPopup.PopupAnimationFade", PopupAnimation);
REGISTER_TYPE(PopupAnimationScale, "Parlex.UIPopup.PopupAnimationScale", PopupAnimation);

void PopupAnimationBackground::Describe(Fields& fields) {
  PopupAnimation::Describe(fields);
  _backdrop.Describe(fields);
}

Tween PopupAnimationBackground::GetTween(PopupBody& popup, float duration) {
  Component& self = popup.Self();
  return _backdrop.FadeIn(self.Owner().Name() + " Background", self.GetTransform(), duration);
}

Tween PopupAnimationFade::GetTween(PopupBody& popup, float duration) {
  Ref<CanvasGroup> group = popup.CanvasGroup();
  // BuildSequence skips a tween that isn't alive, so the popup opens without a fade.
  if (!group) return {};
  group->SetAlpha(0);
  return Tween::Fade(group, 1, duration);
}

void PopupAnimationScale::Describe(Fields& fields) {
  PopupAnimation::Describe(fields);
  fields("_target", _target);
  fields("_scaleStart", _scaleStart);
  fields("_scaleEnd", _scaleEnd);
  fields("_ease", _ease);
}

Tween PopupAnimationScale::GetTween(PopupBody& popup, float duration) {
  Transform& target = _target ? *_target : popup.Self().GetTransform();
  // Set at once, not when the tween starts: with a _durationRange of 0.5 to 1 the target waits at
  // _scaleStart for the first half.
  target.SetLocalScale(Vec3(_scaleStart));
  return Tween::Scale(target, _scaleEnd, duration).SetEase(_ease);
}

}  // namespace Parlex
