/*
 * Plays the boosters through in a running road scene: one test presses an ad button and follows
 * the jetpack until it ends, the other runs it with the countdown text unset. Both set
 * AdsRewardSkip before the first press. The first test is one long sequence whose later steps lean
 * on earlier ones: the second booster is pressed after the first has run out and its button is
 * back.
 */
#include "game/character/item/booster_button.h"

#include "base/core/data/data_master.h"
#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "game/testing/road.h"
#include "game/testing/unset.h"

namespace Game {
namespace {

TEST(BoosterButtonTest, LendsAJetpackAndHidesTheOthersMeanwhile) {
  Road game("scenes/SnakeTower.scene.json");
  game.Seconds(9);
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  const std::vector<Ref<BoosterButton>> buttons = Scenes::FindAll<BoosterButton>();
  ASSERT_EQ(buttons.size(), 2u);
  buttons[0]->Get<Button>()->clicked.Raise();
  game.Seconds(0.1);
  EXPECT_TRUE(Road::Runner()->IsBoosterEnabled(Booster_Type::JetPack));
  EXPECT_FALSE(buttons[1]->Owner().ActiveSelf());
  EXPECT_TRUE(game.Find("Player/Controls/Root/Jump/Fuel")->ActiveSelf());
  Ref<Parlex::UITextTimeCountdownMS> timeLeft =
      buttons[0]->Owner().GetInChildren<Parlex::UITextTimeCountdownMS>();
  EXPECT_EQ(timeLeft->Get<Text>()->Content(), "00:20");

  const float ground = Road::RunnersPlace().y;
  const RectTransform& thrust = *game.Find("Player/Controls/Root/Jump")->GetRect();
  InputScript::TouchDown(1, Vec2(thrust.PointToWorld(Vec3(thrust.LocalRect().Center(), 0))));
  game.Seconds(0.6);
  game.Keep("jetpack");
  EXPECT_GT(Road::RunnersPlace().y, ground + 1.5f);
  InputScript::TouchUp(1);

  // Taken before the popup opens and compared after the popup, the death and the revival, so
  // neither wait may use up a visible second.
  const std::string left = timeLeft->Get<Text>()->Content();
  Ref<Parlex::Popup> settings = Road::OpenSettings();
  game.Seconds(5);
  settings->Close();
  game.Frame();
  Road::Runner()->Kill(Killer_Type::Fall);
  EXPECT_TRUE(game.Until([] { return !Road::Runner()->IsDead(); }, 5));
  EXPECT_EQ(timeLeft->Get<Text>()->Content(), left) << "nobody can use it behind a popup or dead";

  EXPECT_TRUE(
      game.Until([] { return !Road::Runner()->IsBoosterEnabled(Booster_Type::JetPack); }, 25));
  EXPECT_TRUE(buttons[1]->Owner().ActiveSelf());

  // Returns how far a jump rises. The test for highest > start keeps the wait from ending while
  // the runner still stands on the ground before take-off.
  const auto jump = [&game] {
    const float start = Road::RunnersPlace().y;
    float highest = start;
    InputScript::Tap(KeyCode::Space);
    game.Until([&] {
      highest = std::max(highest, Road::RunnersPlace().y);
      return highest > start && Road::Runner()->IsGrounded();
    });
    return highest - start;
  };
  // Measured before the second booster starts; with a usual rise of 2 the boosted jump has to pass
  // 2.2.
  const float usual = jump();
  buttons[1]->Get<Button>()->clicked.Raise();
  game.Seconds(0.1);
  EXPECT_GT(jump(), 1.1f * usual);
}

TEST(BoosterButtonTest, ABoosterWhoseTimeIsNotWrittenEndsOnTime) {
  Road game;
  ASSERT_TRUE(game.GoHome());
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  // The field is cleared before the scene loads, so that the buttons in it come up without their
  // text.
  Unset<BoosterButton>("items/booster_button.template.json", {"_txtLeft"});
  Scenes::Load("SnakeTower");
  ASSERT_TRUE(game.Reaches([] { return Scenes::FindAll<BoosterButton>().size() == 2; }));
  game.Seconds(9);
  Scenes::FindFirst<BoosterButton>()->Get<Button>()->clicked.Raise();
  auto isOn = [] { return Road::Runner()->IsBoosterEnabled(Booster_Type::JetPack); };
  // Just short of the 20 seconds that the other test reads from the countdown; the booster must
  // still be on here.
  game.Seconds(19.5);
  EXPECT_TRUE(isOn());
  EXPECT_TRUE(game.Until([&] { return !isOn(); }, 10));
}

}  // namespace
}  // namespace Game
