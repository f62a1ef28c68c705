#include "legacy/widgets.h"

#include "engine/core/type_registry.h"
#include "engine/scene/application.h"

namespace Yarnkit {

REGISTER_TYPE(UIButtonBase, "Yarnkit.UIButtonBase", MonoCached);
REGISTER_TYPE(UIButtonOpenURL, "Yarnkit.UIButtonOpenURL", UIButtonBase);
REGISTER_TYPE(UIGraphicScale, "Yarnkit.UIGraphicScale", Component);
REGISTER_TYPE(UITextBase, "Yarnkit.UITextBase", Component);
REGISTER_TYPE(SpriteRendererAnimated, "Yarnkit.SpriteRendererAnimated", MonoCached);

Ref<::Button> UIButtonBase::Button() {
  if (!_button) _button = GetInChildren<::Button>();
  return _button;
}

void UIButtonBase::OnCreate() {
  if (Ref<::Button> button = Button()) button->clicked.Add(this, &UIButtonBase::Button_OnClick);
}

void UIButtonOpenURL::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_strURL", _strURL);
}
void UIButtonOpenURL::Button_OnClick() { Application::OpenAddress(_strURL); }

void UIGraphicScale::Describe(Fields& fields) {
  fields("_tfTarget", _tfTarget);
  fields("_scaleValue", _press.scale);
  fields("_scaleSpeed", _press.speed);
}
void UIGraphicScale::OnCreate() {
  if (!_tfTarget) _tfTarget = &GetTransform();
}

const Ref<::Text>& UITextBase::Text() {
  if (!_text) _text = Get<::Text>();
  return _text;
}

}  // namespace Yarnkit
