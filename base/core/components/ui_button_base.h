#pragma once

#include "base/core/components/mono_base.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"

class Text;

namespace Parlex {

// Calls Button_OnClick when the button on its object, or below it, is clicked.
class UIButtonBase : public MonoBase {
 public:
  void Describe(Fields& fields) override { fields("_button", _button); }
  void OnCreate() override;  // overrides call it first

  Ref<::Button> Button();
  void EnsureButton() { Button(); }

 protected:
  virtual void Button_OnClick() {}  // overrides call it first

 private:
  Ref<::Button> _button;
};

// Knows the text on its object or below it.
class UITextBase : public MonoBase {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override { EnsureText(); }

  Ref<::Text> Text();
  void EnsureText() { Text(); }

 private:
  Ref<::Text> _text;
};

// A text on the world canvas with the group that fades it.
class UITextWorldCanvas : public MonoBase {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override { EnsureComponents(); }

  virtual float LiveTime() const { return _liveTime; }  // seconds
  virtual Ref<::CanvasGroup> CanvasGroup();
  Ref<::Text> Text();
  void EnsureComponents();

 private:
  Ref<::Text> _text;
  Ref<::CanvasGroup> _canvasGroup;
  float _liveTime = 1;
};

}  // namespace Parlex
