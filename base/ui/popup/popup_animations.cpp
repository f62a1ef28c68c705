#include "base/ui/popup/popup_animations.h"

#include "engine/core/type_registry.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace Parlex {

REGISTER_TYPE(PopupAnimationBackground, "Parlex.UIPopup.PopupAnimationBackground", PopupAnimation);
REGISTER_TYPE(PopupAnimationFade, "Parlex.UIPopup.PopupAnimationFade", PopupAnimation);
REGISTER_TYPE(PopupAnimationScale, "Parlex.UIPopup.PopupAnimationScale", PopupAnimation);

void PopupAnimationBackground::Describe(Fields& fields) {
  PopupAnimation::Describe(fields);
  fields("_closeOnClick", _closeOnClick);
  fields("_color", _color);
}

Tween PopupAnimationBackground::GetTween(Popup& popup, float duration) {
  Transform& place = popup.GetTransform();
  _objBG = SceneObject::CreateRect(popup.Owner().Name() + " Background", place.Parent());
  RectTransform& rect = *_objBG->GetRect();
  rect.SetAnchors({0, 0}, {1, 1});
  rect.SetAnchoredPosition({0, 0});
  rect.SetSizeDelta({0, 0});
  rect.SetSiblingIndex(place.SiblingIndex());
  Ref<Image> image =
      _objBG->Add<Image>([this](Image& made) { made.SetColor(_color.WithAlpha(0)); });
  return Tween::Fade(image, _color.a, duration).SetEase(Ease::Linear);
}

// Only now: the second half of a double click on the opening button must not close it again.
void PopupAnimationBackground::OnPopupOpened(Popup& popup) {
  if (!_closeOnClick || !_objBG) return;
  _objBG->Add<Button>()->clicked.Add(&popup, &Popup::Close);
}

void PopupAnimationBackground::OnPopupGone() { Destroy(_objBG); }

Tween PopupAnimationFade::GetTween(Popup& popup, float duration) {
  Ref<CanvasGroup> group = popup.CanvasGroup();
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

Tween PopupAnimationScale::GetTween(Popup& popup, float duration) {
  Transform& target = _target ? *_target : popup.GetTransform();
  target.SetLocalScale(Vec3(_scaleStart));
  return Tween::Scale(target, _scaleEnd, duration).SetEase(_ease);
}

}  // namespace Parlex
