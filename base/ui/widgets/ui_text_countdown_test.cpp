/*
 * Checks the countdown texts in a small scene: how each class rounds and formats, that an authored
 * button click can start one, and how the end event behaves when its handler starts the countdown
 * again.
 */
#include "base/ui/widgets/ui_text_countdown.h"

#include <gtest/gtest.h>

#include "engine/testing/test_game.h"
#include "engine/text/text.h"

namespace Parlex {
namespace {

// "Own" replaces the usual format and uses only the seconds. "Start" calls Init with 90 on the MS
// countdown through its authored click.
constexpr char kCountdowns[] = R"({"objects": [
  {"name": "HMS", "components": [{"type": "WorldText"}, {"type": "UITextTimeCountdownHMS"}]},
  {"name": "MS", "components": [{"type": "WorldText"}, {"type": "UITextTimeCountdownMS"}]},
  {"name": "Own", "components": [{"type": "WorldText"},
    {"type": "UITextTimeCountdownHMS", "_textFormat": "{2} s"}]},
  {"name": "Start", "components": [{"type": "Button", "clicked": [
    {"target": "MS:UITextTimeCountdownMS", "operation": "Init", "argument": 90}]}]}]})";

TEST(CountdownTest, WritesTheTime) {
  TestGame game({.files = {{"a.scene.json", kCountdowns}}});
  auto shown = [&](const char* name, float seconds) {
    game.Get<UITextTimeCountdown>(name)->Init(seconds);
    return game.Get<Text>(name)->Content();
  };
  EXPECT_EQ(shown("HMS", 0.2f), "00:00:01");
  EXPECT_EQ(shown("HMS", 59.5f), "00:01:00");
  // The HMS class adds a second even to whole values; the MS class below does not.
  EXPECT_EQ(shown("HMS", 3600), "01:00:01");
  EXPECT_EQ(shown("HMS", 0), "00:00:00");
  EXPECT_EQ(shown("MS", 0.2f), "00:01");
  EXPECT_EQ(shown("MS", 60), "01:00");
  EXPECT_EQ(shown("MS", 3600), "60:00");
  EXPECT_EQ(shown("Own", 0), "0 s");
}

TEST(CountdownTest, AButtonStartsIt) {
  TestGame game({.files = {{"a.scene.json", kCountdowns}}});
  game.Frames(2);
  game.Get<Button>("Start")->clicked.Raise();
  game.Seconds(29.5);
  // 90 less 29.5 leaves 60.5, which is rounded up to 61 seconds.
  EXPECT_EQ(game.Get<Text>("MS")->Content(), "01:01");
}

TEST(CountdownTest, TheEndEventIsRaisedOnceAndMayRestartTheCountdown) {
  TestGame game({.files = {{"a.scene.json", kCountdowns}}});
  Ref<UITextTimeCountdown> clock = game.Get<UITextTimeCountdown>("MS");
  int ends = 0;
  clock->EventTimeUp.Add(nullptr, [&] {
    if (++ends == 1) clock->Init(10);
  });
  // A countdown that starts at zero has nothing to end, so no event is expected.
  clock->Init(0);
  game.Seconds(0.5);
  EXPECT_EQ(ends, 0);
  clock->Init(1);
  game.Seconds(1.1);
  EXPECT_EQ(ends, 1);
  // The handler began anew with 10 at the first end. Less than 0.1 seconds have gone since, and
  // the rounding up still shows 10.
  EXPECT_EQ(game.Get<Text>("MS")->Content(), "00:10");
  // Long enough for the second run of 10 seconds, after which the handler leaves the countdown
  // stopped.
  game.Seconds(12);
  EXPECT_EQ(ends, 2);
  EXPECT_FALSE(clock->IsEnabled());
  EXPECT_EQ(game.Get<Text>("MS")->Content(), "00:00");
}

}  // namespace
}  // namespace Parlex
