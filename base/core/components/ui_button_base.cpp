/*
 * Finds the button, texts and canvas group that these components work with, at creation or at
 * first request, and keeps what it found. A search without a result leaves the field empty, so the
 * next call searches again.
 */
#include "base/core/components/ui_button_base.h"

#include "engine/core/type_registry.h"
#include "engine/text/text.h"

namespace Parlex {

REGISTER_TYPE(UIButtonBase, "Parlex.UIButtonBase", MonoBase);
REGISTER_TYPE(UITextBase, "Parlex.UITextBase", MonoBase);
REGISTER_TYPE(UITextWorldCanvas, "Parlex.UITextWorldCanvas", MonoBase);

Ref<::Button> UIButtonBase::Button() {
  if (!_button) _button = GetInChildren<::Button>();
  return _button;
}

void UIButtonBase::OnCreate() {
  // Subscribing happens here alone, so a button that appears after creation raises no
  // Button_OnClick.
  if (Ref<::Button> button = Button()) button->clicked.Add(this, &UIButtonBase::Button_OnClick);
}

void UITextBase::Describe(Fields& fields) { fields("_text", _text); }

Ref<::Text> UITextBase::Text() {
  if (!_text) _text = GetInChildren<::Text>();
  return _text;
}

void UITextWorldCanvas::Describe(Fields& fields) {
  fields("_text", _text);
  fields("_canvasGroup", _canvasGroup);
  fields("LiveTime", _liveTime);
}

Ref<::Text> UITextWorldCanvas::Text() {
  if (!_text) _text = GetInChildren<::Text>();
  return _text;
}

Ref<::CanvasGroup> UITextWorldCanvas::CanvasGroup() {
  // The group is looked for upwards, unlike the text.
  if (!_canvasGroup) _canvasGroup = GetInParents<::CanvasGroup>();
  return _canvasGroup;
}

void UITextWorldCanvas::EnsureComponents() {
  Text();
  CanvasGroup();
}

}  // namespace Parlex
