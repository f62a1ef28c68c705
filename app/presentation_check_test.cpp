/*
 * Walks through the developers' room in one running game, pressing buttons in turn and checking
 * that overlays come and, in several cases, go again. The steps share that game, so the waits
 * matter: most of them give an overlay time to appear or to finish before the next step.
 */
#include <gtest/gtest.h>

#include "engine/input/haptics.h"
#include "engine/input/input_script.h"
#include "engine/testing/test_game.h"
#include "game/presentation/ui/quest_focus_msg.h"

namespace {

struct PresentationRoom : TestGame {
  PresentationRoom()
      : TestGame({.gameContent = true,
                  .scene = "scenes/dev_presentation.scene.json",
                  .drawsOnlyKept = true,
                  .developer = true}) {
    Frames(3);
  }
  void Press(const char* button) {
    Tap(std::string("Buttons/Panel/") + button, 0);
    Frame();
  }
  // Counts a part below a switched-off parent as hidden. The part itself must exist even then, as
  // the result of Find is used at once.
  bool Shows(const char* part) const { return Find(part)->ActiveInHierarchy(); }
};

TEST(PresentationRoomTest, EveryButtonShowsItsOverlay) {
  PresentationRoom game;
  game.Press("Warning");
  game.Seconds(0.4);
  game.Keep("presentation_warning");
  EXPECT_TRUE(game.Shows("Warning/Root"));
  game.Seconds(4);
  game.Press("Warning countdown");
  game.Seconds(0.15);
  game.Keep("presentation_warning_slides_in");
  game.Seconds(0.5);
  game.Keep("presentation_warning_countdown");
  // At the check 0.15 + 0.5 + 7 = 7.65 s have passed since the press, enough for the count from 5.
  game.Seconds(7);
  EXPECT_FALSE(game.Shows("Warning/Root"));

  game.Press("Letterbox");
  game.Seconds(0.3);
  game.Keep("presentation_letterbox");
  EXPECT_LT(game.Find("Cut scene/Top")->GetRect()->AnchoredPosition().y, 0);
  game.Seconds(2);

  game.Press("3, 2, 1, GO!");
  game.Seconds(0.5);
  game.Keep("presentation_countdown");
  EXPECT_TRUE(game.Shows("Countdown/Digits"));
  // About 0.5 + 2.9 = 3.4 s after the press, 3, 2 and 1 are over and GO! is up.
  game.Seconds(2.9);
  game.Keep("presentation_countdown_go");
  game.Seconds(1);
  EXPECT_FALSE(game.Shows("Countdown/Digits"));

  game.Press("Message");
  game.Seconds(0.5);
  game.Keep("presentation_message");
  EXPECT_TRUE(game.Shows("Announcement/Line"));
  game.Seconds(5);

  game.Press("Tint");
  game.Seconds(1);
  game.Keep("presentation_tint");
  game.Press("No tint");
  game.Press("Focus");
  game.Seconds(0.6);
  game.Keep("presentation_focus");
  EXPECT_TRUE(Scenes::FindFirst<Game::Quest_Focus_Msg>());
  InputScript::Click({1200, 60});  // anywhere around it
  game.Seconds(0.6);
  EXPECT_FALSE(Scenes::FindFirst<Game::Quest_Focus_Msg>());

  game.Press("Impact");
  ASSERT_EQ(Haptics::Played().size(), 1u);
  EXPECT_EQ(Haptics::Played()[0].kind, HapticKind::Medium);

  game.Press("No internet");
  game.Seconds(0.5);
  game.Keep("presentation_no_internet");
  EXPECT_TRUE(game.Shows("Internet/Root"));
  // The room has already restored the connection, so this attempt succeeds once the reconnecting
  // display is through.
  game.Tap("Internet/Root/Board/Try again", 0.7);
  game.Keep("presentation_reconnecting");
  EXPECT_TRUE(game.Shows("Internet/Root/Board/Reconnecting"));
  game.Seconds(4.5);
  EXPECT_FALSE(game.Shows("Internet/Root"));
}

}  // namespace
