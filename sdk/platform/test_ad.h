#pragma once

#include "engine/core/task.h"
#include "engine/ui/button.h"
#include "sdk/platform/ad_unit.h"

class Label;

namespace Welkor {

// The screen of a test ad: counts down, then pays or lets the player go on. The back key works like
// its close button.
class TestAd : public Component {
 public:
  Event<> seen;  // to the end of the countdown
  Event<> closed;

  // One that pays can be closed at any time, the others after their countdown.
  void Begin(bool pays);

  void Describe(Fields& fields) override;

 private:
  Task<> Count(bool pays);

  int _seconds = 5;        // of one that pays
  int _secondsToSkip = 3;  // of the others
  Ref<SceneObject> _wait;  // around the countdown
  Ref<Label> _countdown;
  Ref<Button> _close;
  Ref<SceneObject> _reward;  // says that there is something to earn
  Ref<SceneObject> _earned;  // says that it is earned
};

// A test ad that covers a part of the screen.
class TestBoard : public Component {
 public:
  void Begin(const AdPlace& place);

  void Describe(Fields& fields) override;
  void OnRectChanged() override { FitToScreen(); }

 private:
  void FitToScreen();
  void Collapse();

  AdPlace _place;
  Ref<RectTransform> _board;
  Ref<SceneObject> _wide, _tall;  // its looks
  Ref<Button> _collapse;
};

}  // namespace Welkor
