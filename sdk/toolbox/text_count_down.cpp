/*
 * StartCountDown only sets up the state; OnUpdate then takes off the frame time, stops at the end
 * value and writes the number to whichever texts are set.
 */
#include "sdk/toolbox/text_count_down.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"

namespace WelkorCommon {

REGISTER_TYPE(TextCountDown, "WelkorCommon.TextCountDown", Component);

void TextCountDown::Describe(Fields& fields) {
  fields("textTarget", _textTarget);
  fields("richTextTarget", _richTextTarget);
}

void TextCountDown::StartCountDown(int from, int to, std::function<void()> actionFinish) {
  _time = static_cast<float>(from);
  _to = static_cast<float>(to);
  _actionFinish = std::move(actionFinish);
  _running = true;
}

void TextCountDown::OnUpdate() {
  if (!_running) return;
  _time -= Clock::Delta();
  if (_time < _to) {
    _time = _to;
    _running = false;
    // The callback is moved out before the call, so a callback that starts another countdown does
    // not have its new one wiped.
    if (auto finish = std::exchange(_actionFinish, nullptr)) finish();  // may start the next one
  }
  // The cast cuts the fraction, so 2.5 shows as 2.
  for (const Ref<Text>& text : {_textTarget, _richTextTarget})
    if (text) text->SetContent(std::to_string(static_cast<int>(_time)));
}

}  // namespace WelkorCommon
