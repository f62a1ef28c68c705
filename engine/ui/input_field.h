/*
 * Keeps the typed text together with its caret and focus state, and offers it to others through a
 * reference and two events. The two setters defined here only store their value.
 */
#pragma once

#include <string>

#include "engine/core/authored_event.h"
#include "engine/ui/pointer_event.h"

class Text;

// One line of text that the player types.
class InputField : public Component, public IPointerClick {
 public:
  AuthoredEvent<std::string> changed;
  AuthoredEvent<std::string> submitted;  // with Enter

  // Refers to the field's own string, so copy it if the old text is needed after a change.
  const std::string& Content() const { return _content; }
  void SetContent(const std::string& content);
  // Content that is already longer isn't shortened here.
  void SetMaxLength(int length) { _maxLength = length; }  // in characters; 0: any
  bool IsInteractable() const { return _interactable; }
  // Leaves a focus that the field already has as it is.
  void SetInteractable(bool interactable) { _interactable = interactable; }

  void SetParts(const Ref<Text>& text, const Ref<Text>& placeholder);

  bool IsFocused() const { return _focused; }
  void Focus();
  void Unfocus();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;
  void OnDisable() override;
  void OnPointerClick(const PointerEvent& event) override;

 private:
  void Show();

  std::string _content;
  int _maxLength = 0;
  bool _interactable = true;
  Ref<Text> _text, _placeholder;
  bool _focused = false;
  size_t _caret = 0;  // before this character
  double _focusedAt = 0;
};
