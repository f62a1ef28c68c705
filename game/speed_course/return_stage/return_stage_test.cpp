/*
 * Plays the cup pickups, the finish and the music areas in real scenes, with the runner teleported
 * into place and the game then run for a while so that triggers fire. The multiplier, the focused
 * pickup and the button are checked together, since entering a pickup shows the button and a click
 * on it changes the multiplier. Screenshots are kept along the way.
 */
#include "base/core/audio/audio_manager.h"
#include "base/core/data/data_master.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/resources.h"
#include "engine/text/text.h"
#include "game/speed_course/return_stage/entrophy_x2.h"
#include "game/speed_course/zoomtile_static.h"
#include "game/testing/road.h"

namespace Game {
namespace {

struct CupsTest : testing::Test {
  CupsTest() : game("scenes/dev_course.scene.json") { game.Seconds(1); }

  void Stand(float x, float z) {
    Road::Runner()->Teleport({x, 0, z}, {1, 0, 0, 0});
    game.Seconds(0.3);
  }
  bool IsButtonShown() { return game.Find("Cup button/Button")->ActiveSelf(); }
  void ClickButton() { game.Get<Button>("Cup button/Button")->clicked.Raise(); }
  // Counts the notifications whose text contains the given words, so 1 also proves that the
  // message wasn't pushed twice.
  int Shown(std::string_view toast) {
    int count = 0;
    for (const auto& notification : Scenes::FindAll<Parlex::UINotificationText>())
      count += notification->GetInChildren<Text>()->Content().find(toast) != std::string::npos;
    return count;
  }

  Road game;
};

TEST_F(CupsTest, AreDoubledForAnAdUntilTheNextWorld) {
  EXPECT_FALSE(IsButtonShown());
  Ref<SceneObject> left = game.Find("Left cups"), right = game.Find("Right cups");
  Stand(-3, 11);
  EXPECT_TRUE(IsButtonShown());
  game.Keep("double_cups");
  // A click without an ad must change nothing: the button stays and the multiplier is still 1.
  ClickButton();  // no ads yet
  game.Frames(2);
  EXPECT_TRUE(IsButtonShown()) << "for another try";
  EXPECT_EQ(ZTL_Static::Now().EntrophyMultiplier.Value(), 1);

  // From here on the reward comes without an ad being shown.
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  ClickButton();
  game.Frames(2);
  EXPECT_EQ(ZTL_Static::Now().EntrophyMultiplier.Value(), 2);
  EXPECT_FALSE(IsButtonShown());
  EXPECT_FALSE(left->ActiveSelf());
  EXPECT_FALSE(right->ActiveSelf());
  EXPECT_EQ(game.Get<Text>("Finish/Reward/Text")->Content(), "+3K<style=\"cup\">");
  game.Keep("doubled");

  Stand(0, 38);
  // The runner had 2 cups, and the doubled reward adds 3000; the next lap adds 3000 again, which
  // makes 6002.
  EXPECT_EQ(Road::Cups(), 3002);
  EXPECT_EQ(Shown("3K"), 1);
  EXPECT_LT(Road::RunnersPlace().z, 6);
  game.Keep("paid_double");
  Stand(0, 38);
  EXPECT_EQ(Road::Cups(), 6002) << "in the next lap, too";
}

// Each world is loaded afresh, so the multiplier and the pads of one can't leak into the next.
TEST(CupPadsTest, StandInEveryWorld) {
  for (std::string world : {"World1", "World2", "World3"}) {
    SCOPED_TRACE(world);
    Road game("scenes/" + world + ".scene.json");
    game.Seconds(1);
    Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
    const std::vector<Ref<ZTL_Entrophy_X2>> pads = Scenes::FindAll<ZTL_Entrophy_X2>();
    ASSERT_EQ(pads.size(), 2u);
    for (const Ref<ZTL_Entrophy_X2>& pad : pads) {
      const Vec3 place = pad->GetTransform().Position();
      // Dropped a little above and in front of the pad, the runner has to settle on it, which the
      // height check below confirms.
      Road::Runner()->Teleport(place + Vec3{0, 0.4f, -0.4f}, {1, 0, 0, 0});
      game.Seconds(0.6);
      EXPECT_NEAR(Road::RunnersPlace().y, place.y + 0.27f, 0.05f);
      EXPECT_EQ(ZTL_Static::Now().EntrophyX2Focus.Value(), pad);
      game.Keep("pad_" + world + (pad == pads[0] ? "a" : "b"));
    }
    game.Get<Button>("Cup button/Button")->clicked.Raise();
    game.Frames(2);
    EXPECT_EQ(ZTL_Static::Now().EntrophyMultiplier.Value(), 2);
    // One click uses up both pads, not just the one the runner stands on.
    EXPECT_TRUE(Scenes::FindAll<ZTL_Entrophy_X2>().empty());
  }
}

TEST_F(CupsTest, TheButtonBelongsToTheLastPickupEntered) {
  Ref<ZTL_Entrophy_X2> left = game.Get<ZTL_Entrophy_X2>("Left cups");
  Ref<ZTL_Entrophy_X2> right = game.Get<ZTL_Entrophy_X2>("Right cups");
  left->OnTriggerEnterFunc(Road::Runner());
  right->OnTriggerEnterFunc(Road::Runner());
  // Leaving the left pickup after entering the right one must not take the focus away from the
  // right one.
  left->OnTriggerExitFunc(Road::Runner());
  EXPECT_EQ(ZTL_Static::Now().EntrophyX2Focus.Value(), right);
  right->OnTriggerExitFunc(Road::Runner());
  game.Frames(2);
  EXPECT_FALSE(IsButtonShown());
}

TEST_F(CupsTest, AMusicAreaPlaysWhileThePlayerIsInside) {
  auto isPlaying = [](const char* track) {
    // Sources are compared by clip, because any AudioSource in the scene may be the one that plays
    // the track.
    auto clip = Resources::Load<Parlex::Audio::AudioConfig>(track)->Clip();
    for (const Ref<AudioSource>& source : Scenes::FindAll<AudioSource>())
      if (source->IsPlaying() && source->Clip() == clip) return true;
    return false;
  };
  Stand(0, 23);
  game.Seconds(1);
  EXPECT_TRUE(isPlaying("audio/music_boss"));
  EXPECT_FALSE(isPlaying("audio/music_course"));
  game.Keep("boss_music");
  Stand(0, 30);
  EXPECT_TRUE(isPlaying("audio/music_course"));
  EXPECT_FALSE(isPlaying("audio/music_boss"));
}

}  // namespace
}  // namespace Game
