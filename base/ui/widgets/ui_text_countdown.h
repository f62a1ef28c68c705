#pragma once

#include "base/core/components/ui_button_base.h"

namespace Parlex {

// Counts down to zero in a text; it ticks while it is enabled. The classes below write the time.
class UITextTimeCountdown : public UITextBase {
 public:
  Event<> EventTimeUp;

  void Init(float timeLeft);  // seconds; begins anew
  float TimeRemain() const { return _timeRemain; }
  virtual void UpdateTimeDisplay(float /*seconds*/) {}  // only writes the text

  void Describe(Fields& fields) override;

 protected:
  void Tick() override;

 private:
  bool _unscaledTime = true;
  float _timeRemain = 0;
};

// "01:59:59". Rounds up, and even 5.0 seconds show as 6; only 0 stays 0.
class UITextTimeCountdownHMS : public UITextTimeCountdown {
 public:
  void Describe(Fields& fields) override;
  void UpdateTimeDisplay(float seconds) override;

 private:
  std::string _textFormat;  // with {0}, {1} and {2}; empty: the usual one
};

// "59:59", and "75:00" for more than an hour.
class UITextTimeCountdownMS : public UITextTimeCountdown {
 public:
  void Describe(Fields& fields) override;
  void UpdateTimeDisplay(float seconds) override;

 private:
  std::string _textFormat;  // with {0} and {1}; empty: the usual one
};

}  // namespace Parlex
