#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/input/input_script.h"
#include "engine/render/capture.h"
#include "engine/render/window.h"
#include "engine/testing/test_game.h"

namespace {

const char* Pictures() { return std::getenv("KEYFIELD_PICTURES"); }

struct Room : TestGame {
  Room()
      : TestGame({.gameContent = true,
                  .scene = "scenes/dev_presentation.scene.json",
                  .screen = Pictures() ? ScreenMode::OffScreen : ScreenMode::None,
                  .developer = true}) {
    Window::SetDraws(false);
    Frames(3);
  }
  // A picture to look at, when KEYFIELD_PICTURES names a folder.
  void Keep(const std::string& name) {
    if (!Pictures()) return;
    Window::SetDraws(true);
    Frame();
    Capture::Frame().SavePng(std::string(Pictures()) + "/presentation_" + name + ".png");
    Window::SetDraws(false);
  }
  // By its place in the panel.
  void Press(int column, int row) {
    InputScript::Click({138 + 204 * column, 538 - 70.7f * static_cast<float>(row)});
    Frame();
  }
  bool Shows(const char* part) const { return Find(part)->ActiveInHierarchy(); }
};

TEST(PresentationRoomTest, EveryButtonShowsItsOverlay) {
  Room game;
  game.Press(0, 0);
  game.Seconds(0.4);
  game.Keep("warning");
  EXPECT_TRUE(game.Shows("Warning/Root"));
  game.Seconds(4);
  game.Press(1, 0);
  game.Seconds(0.15);
  game.Keep("warning_slides_in");
  game.Seconds(0.5);
  game.Keep("warning_countdown");
  game.Seconds(7);
  EXPECT_FALSE(game.Shows("Warning/Root"));

  game.Press(0, 1);
  game.Seconds(0.3);
  game.Keep("letterbox");
  EXPECT_LT(game.Find("Cut scene/Top")->GetRect()->AnchoredPosition().y, 0);
  game.Seconds(2);

  game.Press(1, 2);
  game.Seconds(0.5);
  game.Keep("countdown");
  EXPECT_TRUE(game.Shows("Countdown/Digits"));
  game.Seconds(2.9);
  game.Keep("countdown_go");
  game.Seconds(1);
  EXPECT_FALSE(game.Shows("Countdown/Digits"));

  game.Press(0, 3);
  game.Seconds(0.5);
  game.Keep("message");
  EXPECT_TRUE(game.Shows("Announcement/Line"));
  game.Seconds(5);

  game.Press(0, 5);
  game.Seconds(1);
  game.Keep("tint");
  game.Press(1, 5);

  game.Press(1, 4);
  game.Seconds(0.5);
  game.Keep("no_internet");
  EXPECT_TRUE(game.Shows("Internet/Root"));
  InputScript::Click({640, 205});
  game.Seconds(0.7);
  game.Keep("reconnecting");
  EXPECT_TRUE(game.Shows("Internet/Root/Board/Reconnecting"));
  game.Seconds(4.5);
  EXPECT_FALSE(game.Shows("Internet/Root"));
}

}  // namespace
