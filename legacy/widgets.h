#pragma once

#include "base/ui/animation/frame_animations.h"
#include "base/ui/widgets/press_tweens.h"
#include "base/ui/widgets/ui_safe_area.h"
#include "engine/text/text.h"
#include "legacy/components.h"

namespace Yarnkit {

// Turns the clicks of the button on its object, or below it, into one operation.
class UIButtonBase : public MonoCached {
 public:
  Ref<::Button> Button();

  void Describe(Fields& fields) override { fields("_button", _button); }
  void OnCreate() override;

 protected:
  virtual void Button_OnClick() {}

 private:
  Ref<::Button> _button;
};

class UIButtonOpenURL : public UIButtonBase {
 public:
  void Describe(Fields& fields) override;

 protected:
  void Button_OnClick() override;

 private:
  std::string _strURL;  // a web or mail address
};

// Shrinks something while it is pressed.
class UIGraphicScale : public Component,
                       public IPointerDown,
                       public IPointerEnter,
                       public IPointerUp,
                       public IPointerExit {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDisable() override { _press.End(); }
  void OnDestroy() override { _press.Kill(); }
  void OnPointerDown(const PointerEvent&) override { _press.Press(*_tfTarget); }
  void OnPointerEnter(const PointerEvent&) override { _press.Slide(*_tfTarget, true); }
  void OnPointerUp(const PointerEvent&) override { _press.Release(*_tfTarget); }
  void OnPointerExit(const PointerEvent&) override { _press.Slide(*_tfTarget, false); }

 private:
  Ref<Transform> _tfTarget;  // none: its own
  Parlex::PressScale _press;
};

using Parlex::UISafeArea;

// Knows the text on its object.
class UITextBase : public Component {
 public:
  const Ref<::Text>& Text();

  void OnCreate() override { Text(); }

 private:
  Ref<::Text> _text;
};

class SpriteRendererAnimated : public Parlex::FrameAnimation<MonoCached, SpriteRenderer, Sprite> {};

}  // namespace Yarnkit
