/*
 * Tests the announcement line and the start countdown on their real templates, inside the Home
 * scene. Lines clones the line and exposes what a player would see: visibility, alpha, icon size
 * and text. The checks sit just before and just after the moments when a fade should begin or end,
 * so they depend on the durations in the template.
 */
#include "game/presentation/ui/announcement.h"

#include <gtest/gtest.h>

#include "base/core/data/data_settings.h"
#include "engine/core/authored_event.h"
#include "engine/scene/template.h"
#include "engine/testing/test_game.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "game/presentation/ui/announcement_coundown.h"

namespace Game {
namespace {

struct Lines : TestGame {
  // With framesBefore at 0 the line has not had its first frame, so its OnStart is still to come.
  explicit Lines(int framesBefore = 1) : TestGame({.gameContent = true, .scene = "Home"}) {
    Frame();
    line = Clone(Template::Load("ui/announcement.template.json"))->GetInChildren<Announcement>();
    Frames(framesBefore);
  }
  bool IsSeen() const { return line->Owner().ActiveSelf(); }
  float Alpha() const { return line->Get<CanvasGroup>()->Alpha(); }
  float IconScale() const { return line->GetTransform().Find("Icon")->LocalScale().x; }
  std::string Message() const { return line->GetInChildren<Text>(true)->Content(); }
  Ref<Announcement> line;
};

TEST(AnnouncementTest, ANewMessageReplacesTheOldOneAndRestartsTheTime) {
  Lines game;
  EXPECT_FALSE(game.IsSeen());
  game.line->PushMessage("one");
  EXPECT_TRUE(game.IsSeen());
  EXPECT_EQ(game.Alpha(), 1);
  game.Seconds(3);
  game.line->PushMessage("two");
  // This is 6.9 s after "one", whose 4 s would have run out long ago.
  game.Seconds(3.9);
  EXPECT_EQ(game.Message(), "two");
  EXPECT_EQ(game.Alpha(), 1);
  game.Seconds(0.2);  // 4.1 s after the message
  EXPECT_LT(game.Alpha(), 1);
  EXPECT_TRUE(game.IsSeen());
  // Now 4.35 s after the message: the fade of 0.3 s ended at 4.3 s.
  game.Seconds(0.25);
  EXPECT_FALSE(game.IsSeen());

  // One extra second moves the start of the fade from 4 s to 5 s.
  game.line->PushMessage("three", 1);
  game.Seconds(4.95);
  EXPECT_EQ(game.Alpha(), 1);
  game.Seconds(0.15);
  EXPECT_LT(game.Alpha(), 1);
  game.line->PushMessage("four");  // during the fade
  for (int i = 0; i < 230; ++i) {
    game.Frame();
    ASSERT_EQ(game.Alpha(), 1) << i;
    ASSERT_TRUE(game.IsSeen());
  }
}

TEST(AnnouncementTest, FadesInOrPulses) {
  Lines game;
  game.line->PushMessageFadeIn("soft");
  EXPECT_EQ(game.Alpha(), 0);
  game.Seconds(0.15);
  EXPECT_GT(game.Alpha(), 0);
  EXPECT_LT(game.Alpha(), 1);
  // The message stays for 0.3 + 2 = 2.3 s, and this is 2.25 s.
  game.Seconds(2.1);
  EXPECT_EQ(game.Alpha(), 1);
  game.Seconds(0.1);
  EXPECT_LT(game.Alpha(), 1);

  game.line->PushMessageScale("pulse");
  EXPECT_EQ(game.Alpha(), 1);
  game.Seconds(0.15);
  // Half of the 0.3 s pulse has passed, so the icon is at its largest.
  EXPECT_NEAR(game.IconScale(), 1.1f, 1e-3f);
  // A plain message must undo the pulse at once.
  game.line->PushMessage("calm");
  EXPECT_EQ(game.IconScale(), 1);
  game.Seconds(1);
  EXPECT_EQ(game.IconScale(), 1);
  game.line->PushMessageScale("pulse");
  game.Seconds(2.25);
  EXPECT_EQ(game.IconScale(), 1);
  EXPECT_EQ(game.Alpha(), 1);
  game.Seconds(0.4);
  EXPECT_FALSE(game.IsSeen());
}

TEST(AnnouncementTest, AMessageBeforeItsFirstFrameStays) {
  Lines game(0);
  game.line->PushMessage("early");
  game.Frames(5);
  EXPECT_TRUE(game.IsSeen());
}

TEST(StartCountdownTest, CountsASecondEachAndFollowsTheSoundSetting) {
  TestGame game({.gameContent = true, .scene = "Home"});
  game.Frame();
  auto& volume = Parlex::Settings::DataSettings::SoundVolume();
  // Set before the clone exists, to show that the countdown picks up the current volume when it is
  // created.
  volume.SetValue(0);
  Ref<SceneObject> root = Clone(Template::Load("ui/countdown.template.json"));
  Ref<Announcement_Coundown> countdown = root->GetInChildren<Announcement_Coundown>(true);
  Ref<AudioSource> sound = countdown->Get<AudioSource>();
  Task<> running = countdown->Countdown();
  EXPECT_TRUE(sound->IsPlaying());
  EXPECT_EQ(sound->Volume(), 0);
  volume.SetValue(0.5f);
  EXPECT_EQ(sound->Volume(), 0.5f);
  std::string seen;
  for (int i = 0; i < 4; ++i) {
    // Reads the text in the middle of each second, away from the moments when it changes.
    game.Seconds(0.5);
    seen += countdown->GetInChildren<Text>()->Content() + " ";
    game.Seconds(0.5);
  }
  EXPECT_EQ(seen, "3 2 1 GO! ");
  game.Frames(4);
  EXPECT_TRUE(running.IsDone());
  EXPECT_FALSE(countdown->Owner().ActiveSelf());

  AuthoredCall{.target = countdown, .operation = "Countdown"}.Invoke({});  // as a scene does
  game.Seconds(1.5);
  EXPECT_EQ(countdown->GetInChildren<Text>()->Content(), "2");
  // Destroyed halfway through a digit, while the task is waiting.
  Destroy(root);
  game.Seconds(3);  // the task must not touch the destroyed countdown
}

}  // namespace
}  // namespace Game
