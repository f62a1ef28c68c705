/*
 * Counts time down and writes it into a text. Init sets the time and enables the component, Tick
 * subtracts each frame's time, and the subclasses format the result through UpdateTimeDisplay.
 */
#include "base/ui/widgets/ui_text_countdown.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "engine/text/text.h"

namespace Parlex {

REGISTER_TYPE(UITextTimeCountdown, "Parlex.Utilities.Text.UITextTimeCountdown", UITextBase)
    .Callable("Init", &UITextTimeCountdown::Init);
REGISTER_TYPE(UITextTimeCountdownHMS, "Parlex.Utilities.Text.UITextTimeCountdownHMS",
              UITextTimeCountdown);
REGISTER_TYPE(UITextTimeCountdownMS, "Parlex.Utilities.Text.UITextTimeCountdownMS",
              UITextTimeCountdown);

void UITextTimeCountdown::Describe(Fields& fields) {
  UITextBase::Describe(fields);
  fields("_unscaledTime", _unscaledTime);
}

void UITextTimeCountdown::Init(float timeLeft) {
  _timeRemain = timeLeft;
  UpdateTimeDisplay(timeLeft);
  // Starting with zero or less writes the time but raises no EventTimeUp, since Tick is what
  // raises it.
  SetEnabled(timeLeft > 0);
}

void UITextTimeCountdown::Tick() {
  UITextBase::Tick();
  _timeRemain -= _unscaledTime ? Clock::UnscaledDelta() : Clock::Delta();
  if (_timeRemain <= 0) {
    _timeRemain = 0;
    // Everything is settled before the event: if a handler calls Init, disabling afterwards would
    // stop the new countdown.
    SetEnabled(false);
    UpdateTimeDisplay(0);
    EventTimeUp.Raise();  // a handler may begin anew
  }
  // Reads the field again, so after a restart in the handler it writes the new time.
  UpdateTimeDisplay(_timeRemain);
}

void UITextTimeCountdownHMS::Describe(Fields& fields) {
  UITextTimeCountdown::Describe(fields);
  fields("_textFormat", _textFormat);
}

void UITextTimeCountdownHMS::UpdateTimeDisplay(float seconds) {
  // 59.5 becomes 60 and shows as 00:01:00, while 3600 becomes 3601 and shows as 01:00:01.
  int whole = seconds <= 0 ? 0 : ToInt(std::floor(seconds + 1));
  Text()->SetContent(Locales::Fill(_textFormat.empty() ? "{0:00}:{1:00}:{2:00}" : _textFormat,
                                   {whole / 3600, whole / 60 % 60, whole % 60}));
}

void UITextTimeCountdownMS::Describe(Fields& fields) {
  UITextTimeCountdown::Describe(fields);
  fields("_textFormat", _textFormat);
}

void UITextTimeCountdownMS::UpdateTimeDisplay(float seconds) {
  // Whole seconds stay as they are: 0.2 shows as 00:01, and 60 as 01:00.
  int whole = ToInt(std::ceil(std::max(0.0f, seconds)));
  Text()->SetContent(
      Locales::Fill(_textFormat.empty() ? "{0:00}:{1:00}" : _textFormat, {whole / 60, whole % 60}));
}

}  // namespace Parlex
