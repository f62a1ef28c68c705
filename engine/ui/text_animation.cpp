/*
 * Advances a phase with each update, wraps it at 1 and passes it to the object's Text as effect
 * time; the Text is looked up on first need, and again as long as none is found.
 */
#include "engine/ui/text_animation.h"

#include "engine/core/clock.h"
#include "engine/core/fields.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/text/text.h"

REGISTER_TYPE(TextAnimation, "TextAnimation").Callable("SetText", &TextAnimation::SetText);

void TextAnimation::Describe(Fields& fields) { fields("speed", _speed); }

Ref<Text> TextAnimation::GetText() const {
  if (!_text) _text = Get<Text>();
  return _text;
}

void TextAnimation::SetText(std::string content) {
  if (Ref<Text> text = GetText()) text->SetContent(std::move(content));
}

void TextAnimation::OnUpdate() {
  _time = Repeat(_time + Clock::UnscaledDelta() * _speed, 1);
  if (Ref<Text> text = GetText()) text->SetEffectTime(_time);
}
