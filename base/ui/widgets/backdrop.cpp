/*
 * Builds a see-through sheet that fills the parent of a front element, places it just behind that
 * element and returns the tween that fades it in.
 */
#include "base/ui/widgets/backdrop.h"

#include "engine/ui/image.h"

namespace Parlex {

void Backdrop::Describe(Fields& fields) {
  fields("_closeOnClick", _closeOnClick);
  fields("_sprite", _sprite);
  fields("_color", _color);
}

Tween Backdrop::FadeIn(const std::string& name, Transform& front, float duration) {
  _sheet = SceneObject::CreateRect(name, front.Parent());
  RectTransform& rect = *_sheet->GetRect();
  rect.SetAnchors({0, 0}, {1, 1});
  rect.SetAnchoredPosition({0, 0});
  rect.SetSizeDelta({0, 0});
  // Taking over the front's index moves the front up by one: at 2, the sheet becomes 2 and the
  // front 3.
  rect.SetSiblingIndex(front.SiblingIndex());
  Ref<Image> image = _sheet->Add<Image>([this](Image& made) {
    // Starts with no alpha, because the tween is given only its end value.
    made.SetSprite(_sprite);
    made.SetColor(_color.WithAlpha(0));
  });
  return Tween::Fade(image, _color.a, duration).SetEase(Ease::Linear);
}

}  // namespace Parlex
