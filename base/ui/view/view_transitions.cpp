#include "base/ui/view/view_transitions.h"

#include "engine/core/type_registry.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace Parlex {

REGISTER_TYPE(ViewExtraBackground, "Parlex.UIView.ViewExtraBackground", ViewExtra);
REGISTER_TYPE(ViewTransitionCanvasGroup, "Parlex.UIView.ViewTransitionCanvasGroup", ViewTransition);
REGISTER_TYPE(ViewTransitionTransformMove, "Parlex.UIView.ViewTransitionTransformMove",
              ViewTransition);
REGISTER_TYPE(ViewTransitionTransformRotate, "Parlex.UIView.ViewTransitionTransformRotate",
              ViewTransition);
REGISTER_TYPE(ViewTransitionTransformScale, "Parlex.UIView.ViewTransitionTransformScale",
              ViewTransition);

void ViewExtraBackground::Describe(Fields& fields) {
  fields("_closeOnClick", _closeOnClick);
  fields("_sprite", _sprite);
  fields("_color", _color);
}

Tween ViewExtraBackground::GetTween(View& view, float duration) {
  Transform& place = view.GetTransform();
  _objBG = SceneObject::CreateRect("View/Background", place.Parent());
  RectTransform& rect = *_objBG->GetRect();
  rect.SetAnchors({0, 0}, {1, 1});
  rect.SetAnchoredPosition({0, 0});
  rect.SetSizeDelta({0, 0});
  rect.SetSiblingIndex(place.SiblingIndex());
  Ref<Image> image = _objBG->Add<Image>([this](Image& made) {
    made.SetSprite(_sprite);
    made.SetColor(_color.WithAlpha(0));
  });
  if (_closeOnClick) _objBG->Add<Button>()->clicked.Add(&view, &View::Close);
  return Tween::Fade(image, _color.a, duration).SetEase(Ease::Linear);
}

void ViewTransitionCanvasGroup::Describe(Fields& fields) {
  fields("_ease", _ease);
  fields("_keepEnd", _keepEnd);
  fields("_alphaEnd", _alphaEnd);
  fields("_keepStart", _keepStart);
  fields("_alphaStart", _alphaStart);
}

Tween ViewTransitionCanvasGroup::GetTween(ViewTransitionEntity& entity, float duration) {
  Ref<CanvasGroup> group = entity.Get<CanvasGroup>();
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

Tween ViewTransitionTransformMove::GetTween(ViewTransitionEntity& entity, float duration) {
  RectTransform* rect = entity.GetRect();
  if (!rect) return {};
  Vec3 now = rect->AnchoredPosition3D();
  return Tween::AnchoredMove3D(rect, EndOr(now), duration).From(StartOr(now)).SetEase(_ease);
}

void ViewTransitionTransformRotate::Describe(Fields& fields) {
  ViewTransitionTransform::Describe(fields);
  fields("_rotateMode", _rotateMode);
}

Tween ViewTransitionTransformRotate::GetTween(ViewTransitionEntity& entity, float duration) {
  Vec3 now = entity.GetTransform().LocalEulerAngles();
  return Tween::LocalRotate(entity.GetTransform(), EndOr(now), duration, _rotateMode)
      .From(StartOr(now))
      .SetEase(_ease);
}

Tween ViewTransitionTransformScale::GetTween(ViewTransitionEntity& entity, float duration) {
  Vec3 now = entity.GetTransform().LocalScale();
  return Tween::Scale(entity.GetTransform(), EndOr(now), duration)
      .From(StartOr(now))
      .SetEase(_ease);
}

}  // namespace Parlex
