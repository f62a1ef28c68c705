/*
 * Edits a line of text from the keyboard and shows it, with a caret, through a Text. While the
 * field has focus, OnUpdate applies the frame's typing and keys to a decoded copy and hands
 * changes to SetContent, which cleans, stores and announces them. Show rebuilds the visible text
 * from content, focus and caret. The caret counts code points, not bytes, so edits are made on
 * UTF-32.
 */
#include "engine/ui/input_field.h"

#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"

REGISTER_TYPE(InputField, "InputField").Callable("SetContent", &InputField::SetContent);

void InputField::Describe(Fields& fields) {
  fields("content", _content);
  fields("maxLength", _maxLength);
  fields("interactable", _interactable);
  fields("text", _text);
  fields("placeholder", _placeholder);
  fields("changed", changed);
  fields("submitted", submitted);
}

void InputField::OnCreate() { Show(); }

void InputField::SetParts(const Ref<Text>& text, const Ref<Text>& placeholder) {
  _text = text;
  _placeholder = placeholder;
  Show();
}

void InputField::SetContent(const std::string& content) {
  std::u32string letters = Utf8::Decode(content);
  // Removes control characters, line breaks among them, before the length is limited.
  std::erase_if(letters, [](char32_t c) { return c < 0x20 || c == 0x7F; });
  if (_maxLength > 0 && letters.size() > static_cast<size_t>(_maxLength))
    letters.resize(static_cast<size_t>(_maxLength));
  // Inserting and erasing need a caret that is not beyond the end.
  _caret = std::min(_caret, letters.size());
  std::string next = Utf8::Encode(letters);
  bool isNew = next != _content;
  _content = next;
  Show();
  // Raised last, when content and display already agree. A handler that sets the same content
  // again does not raise it anew.
  if (isNew) changed.Raise(_content);
}

void InputField::Focus() {
  if (_focused || !_interactable || !CanvasGroup::IsInteractable(GetTransform())) return;
  _focused = true;
  _caret = Utf8::Count(_content);
  _focusedAt = Clock::UnscaledTime();
  Show();
}

void InputField::Unfocus() {
  _focused = false;
  Show();
}

void InputField::OnDisable() { Unfocus(); }
void InputField::OnPointerClick(const PointerEvent&) { Focus(); }

void InputField::OnUpdate() {
  if (!_focused) return;
  bool pressedElsewhere = Input::WentDown(MouseButton::Left);
  for (const Ref<Graphic>& hit :
       pressedElsewhere ? EventSystem::HitsAt(Input::MousePosition()) : std::vector<Ref<Graphic>>())
    if (hit->GetTransform().IsBelow(GetTransform())) pressedElsewhere = false;
  if (pressedElsewhere) return Unfocus();

  std::u32string letters = Utf8::Decode(_content);
  std::u32string before = letters;
  // Typed text goes in before the keys are applied, whatever their order within the frame.
  for (char32_t typed : Utf8::Decode(Input::TypedText())) {
    if (_maxLength > 0 && letters.size() >= static_cast<size_t>(_maxLength)) break;
    if (typed >= 0x20 && typed != 0x7F) letters.insert(_caret++, 1, typed);
  }
  for (KeyCode key : Input::KeyStrokes()) {
    switch (key) {
      case KeyCode::Backspace:
        if (_caret > 0) letters.erase(--_caret, 1);
        break;
      case KeyCode::Delete:
        if (_caret < letters.size()) letters.erase(_caret, 1);
        break;
      // Subtracts one only when there is a letter to the left, so the unsigned caret cannot wrap
      // around.
      case KeyCode::LeftArrow: _caret -= _caret > 0; break;
      case KeyCode::RightArrow: _caret += _caret < letters.size(); break;
      case KeyCode::Home: _caret = 0; break;
      case KeyCode::End: _caret = letters.size(); break;
      // Leaves without storing, so what was typed in this same frame is lost; earlier frames are
      // already stored.
      case KeyCode::Escape: return Unfocus();
      case KeyCode::Enter: {
        // Stores first, so changed comes before submitted. Keys after Enter are dropped.
        SetContent(Utf8::Encode(letters));
        Unfocus();
        submitted.Raise(_content);
        return;
      }
      default: break;
    }
  }
  if (letters != before) SetContent(Utf8::Encode(letters));
  // Needed even without a change, for the blinking and for a caret that only moved.
  Show();
}

void InputField::Show() {
  if (_placeholder) _placeholder->Owner().SetActive(_content.empty() && !_focused);
  if (!_text) return;
  // What the player types is never markup.
  std::u32string shown;
  std::u32string letters = Utf8::Decode(_content);
  // Runs one step past the last letter, so that a caret at the end is drawn.
  for (size_t i = 0; i <= letters.size(); ++i) {
    if (_focused && i == _caret) {
      bool isLit = std::fmod(Clock::UnscaledTime() - _focusedAt, 1.0) < 0.5;
      // The dark half second draws a transparent caret instead of none, so the letters behind it
      // do not shift.
      shown += isLit ? U"|" : U"<color=#00000000>|</color>";
    }
    if (i == letters.size()) break;
    shown += letters[i];
    // A zero-width space after the bracket keeps a typed tag from being read as one. It goes only
    // into the display, not into the content.
    if (letters[i] == '<') shown += char32_t(0x200B);
  }
  _text->SetContent(Utf8::Encode(shown));
}
