/*
 * Makes the tweens that a view's sequence is built from: the fade of the backdrop, and movements
 * of a part's alpha, position, rotation or scale. Each movement reads the part's present value,
 * then takes either that or the authored value for its start and its end. The view builds its
 * sequence once and keeps it, so the present value is the one at that moment, not at each opening.
 */
#include "base/ui/view/view_transitions.h"

#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(ViewExtraBackground, "Parlex.UIView.ViewExtraBackground", ViewExtra);
REGISTER_TYPE(ViewTransitionCanvasGroup, "Parlex.UIView.ViewTransitionCanvasGroup", ViewTransition);
REGISTER_TYPE(ViewTransitionTransformMove, "Parlex.UIView.ViewTransitionTransformMove",
              ViewTransition);
REGISTER_TYPE(ViewTransitionTransformRotate, "Parlex.UIView.ViewTransitionTransformRotate",
              ViewTransition);
REGISTER_TYPE(ViewTransitionTransformScale, "Parlex.UIView.ViewTransitionTransformScale",
              ViewTransition);

Tween ViewExtraBackground::GetTween(ViewBody& view, float duration) {
  Tween tween = _backdrop.FadeIn(view.BackdropName(), view.Self().GetTransform(), duration);
  // The backdrop gets the view only as a ViewBody, so it can serve the views of either library.
  _backdrop.CloseOnClick(view);
  return tween;
}

void ViewTransitionCanvasGroup::Describe(Fields& fields) {
  fields("_ease", _ease);
  fields("_keepEnd", _keepEnd);
  fields("_alphaEnd", _alphaEnd);
  fields("_keepStart", _keepStart);
  fields("_alphaStart", _alphaStart);
}

Tween ViewTransitionCanvasGroup::GetTween(Component& part, float duration) {
  Ref<CanvasGroup> group = part.Get<CanvasGroup>();
  // ViewPart::Apply leaves out an empty tween, so a part without a group just does not fade.
  if (!group) return {};
  float now = group->Alpha();
  return Tween::Fade(group, _keepEnd ? now : _alphaEnd, duration)
      .From(_keepStart ? now : _alphaStart)
      .SetEase(_ease);
}

void ViewTransitionTransform::Describe(Fields& fields) {
  fields("_ease", _ease);
  fields("_keepEnd", _keepEnd);
  fields("_valueEnd", _valueEnd);
  fields("_keepStart", _keepStart);
  fields("_valueStart", _valueStart);
}

Tween ViewTransitionTransformMove::GetTween(Component& part, float duration) {
  RectTransform* rect = part.GetRect();
  if (!rect) return {};
  Vec3 now = rect->AnchoredPosition3D();
  // Authored values are positions, not offsets. With the part at y = 50, _valueStart at y = -200
  // and the default flags, it moves from -200 to 50, and back when the view closes.
  return Tween::AnchoredMove3D(rect, EndOr(now), duration).From(StartOr(now)).SetEase(_ease);
}

void ViewTransitionTransformRotate::Describe(Fields& fields) {
  ViewTransitionTransform::Describe(fields);
  fields("_rotateMode", _rotateMode);
}

Tween ViewTransitionTransformRotate::GetTween(Component& part, float duration) {
  Vec3 now = part.GetTransform().LocalEulerAngles();
  return Tween::LocalRotate(part.GetTransform(), EndOr(now), duration, _rotateMode)
      .From(StartOr(now))
      .SetEase(_ease);
}

Tween ViewTransitionTransformScale::GetTween(Component& part, float duration) {
  // With the default flags, the part grows from nothing to its own scale.
  Vec3 now = part.GetTransform().LocalScale();
  return Tween::Scale(part.GetTransform(), EndOr(now), duration).From(StartOr(now)).SetEase(_ease);
}

}  // namespace Parlex
