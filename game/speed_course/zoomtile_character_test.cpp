/*
 * Checks the numbers of the course in the running first world: level costs, the factors of a gain,
 * the trail, cup rewards and the length of a first run. Each test builds its own RacingCourse,
 * changes saved values or presses keys where it needs to, and reads the outcome. The racer in the
 * scene listens to the saved values, so level points written here may already be spent when they
 * are read back.
 */
#include "game/speed_course/zoomtile_character.h"

#include <cmath>

#include "engine/core/resources.h"
#include "engine/render/trail_renderer.h"
#include "engine/text/text.h"
#include "game/economy/shop/data_shop.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/return_stage/return_stage.h"
#include "game/speed_course/zoomtile_static.h"
#include "game/testing/road.h"

namespace Game {
namespace {

struct RacingCourse : Road {
  RacingCourse() : Road("scenes/World1.scene.json") { Seconds(1); }
  Ref<ZTL_Character> Racer() const { return Runner()->Get<ZTL_Character>(); }
};

TEST(CourseLevelsTest, CostWhatTheCurveSays) {
  RacingCourse game;
  // From level 0 on, each level here costs 15 percent more than the one before, and level -5 costs
  // the same as level 0. The odd decimals come from 1.15 held as a float.
  for (auto [level, cost] : {std::pair(-5, 100.0), std::pair(0, 100.0),
                             std::pair(1, 114.9999976158142), std::pair(2, 132.2499945163727)})
    EXPECT_DOUBLE_EQ(Factory_Zoomtile::GetPointToNextLevel(level), cost);
  // Up here a level costs only 9 percent more than the last: 1.92194e9 * 1.09 = 2.09491e9.
  EXPECT_NEAR(Factory_Zoomtile::GetPointToNextLevel(120), 1.92194e9, 1e4);
  EXPECT_NEAR(Factory_Zoomtile::GetPointToNextLevel(121), 2.09491e9, 1e4);
  for (auto [rebirths, factor] :
       {std::pair(0, 1), std::pair(1, 2), std::pair(3, 4), std::pair(4, 5), std::pair(10, 11)})
    EXPECT_EQ(Factory_Zoomtile::GetRebirthMultiplierAtLevel(rebirths), factor);
}

TEST(CourseLevelsTest, OneLargeGainRaisesSeveralLevels) {
  RacingCourse game;
  // 300 pays 115 and 132.25 and leaves 52.75, too little for the 152 of level 3.
  Data_Zoomtile::LevelPoint().SetValue(300);
  EXPECT_EQ(Data_Zoomtile::Level().Value(), 3);
  EXPECT_NEAR(Data_Zoomtile::LevelPoint().Value(), 52.75, 0.01);
  ZTL_Character::GrantSpeed(-5);
  ZTL_Character::GrantSpeed(std::numeric_limits<double>::infinity());
  EXPECT_EQ(Data_Zoomtile::SpeedLogic().Value(), 0);
  // The 52.75 left over count too: 1052.75 pays levels 3 to 7, about 1025.4 together, and leaves
  // 27.3.
  ZTL_Character::GrantSpeed(1000);
  EXPECT_EQ(Data_Zoomtile::SpeedLogic().Value(), 1000);
  EXPECT_EQ(Data_Zoomtile::Level().Value(), 8);  // as if earned by running
  EXPECT_NEAR(Data_Zoomtile::LevelPoint().Value(), 27.3, 0.1);

  // The new speed also holds in the air: here in a jump from a standstill.
  InputScript::Press(KeyCode::Space);
  game.Frames(3);
  InputScript::Press(KeyCode::W);
  EXPECT_TRUE(game.Until(
      [] {
        return !Road::Runner()->IsGrounded() &&
               Road::Runner()->Motor()->BaseVelocity().z >
                   0.9f * Road::Runner()->Controller()->StableMoveSpeedMax();
      },
      0.4));
}

TEST(CourseLevelsTest, RunningEarnsTheStepBonusAndRaisesTheLevel) {
  RacingCourse game;
  game.Seconds(1);
  EXPECT_EQ(Data_Zoomtile::SpeedLogic().Value(), 0);
  InputScript::Press(KeyCode::W);
  ASSERT_TRUE(game.Until([] { return Data_Zoomtile::Level().Value() == 2; }, 3));
  const double bonus = game.Racer()->StepBonus()->BonusValuePerStep();
  // Gains come in whole bonuses, so the total can overshoot the cost: with a bonus of 2 it takes
  // 58 gains, 116 points for a cost of 115.
  EXPECT_EQ(Data_Zoomtile::SpeedLogic().Value(),
            bonus * std::ceil(Factory_Zoomtile::GetPointToNextLevel(1) / bonus));
}

TEST(CourseLevelsTest, EverythingMultipliesTheGain) {
  RacingCourse game;
  const auto& tiles = ZTL_Static::World()->StepBonusAssets();
  double expected = tiles.at(0)->BonusValuePerStep();
  InputScript::Press(KeyCode::W);
  auto expectTimes = [&](double factor, const char* source) {
    // Holds the product of the factors so far; each call adds one, clears the total and waits for
    // the first gain after it.
    expected *= factor;
    Data_Zoomtile::SpeedLogic().SetValue(0);
    game.Until([] { return Data_Zoomtile::SpeedLogic().Value() > 0; }, 2);
    EXPECT_DOUBLE_EQ(Data_Zoomtile::SpeedLogic().Value(), expected) << source;
  };
  expectTimes(1, "nothing yet");
  Data_Currency::Cup().SetValue(tiles.at(1)->EntrophyRequired());
  // Dividing by the old expectation makes the second tile's bonus replace the first instead of
  // multiplying it.
  expectTimes(tiles[1]->BonusValuePerStep() / expected, "cups for a better step tile");
  const Shared<ZTL_Trail_Asset> trail = Factory_Zoomtile::GetTrail("mint_ribbon");
  trail->Equip();
  expectTimes(trail->Multiplier(), "a trail");
  Data_Zoomtile::RebirthLevel().SetValue(1);
  expectTimes(2, "a rebirth");
  Data_Shop::EquipBestBoost();
  ASSERT_GT(Data_Shop::EquippedBoostMultiplier(), 0);
  expectTimes(1 + Data_Shop::EquippedBoostMultiplier(), "a boost");
  // The step must be set first, as enabling the ad boost computes the multiplier from it.
  ZTL_Static::AdsSpeedBoostStepIndex().SetValue(0);
  game.Racer()->SetAdsMultiplierEnabled(true);
  expectTimes(4, "an ad");
  for (const char* name : {"event_double", "event_quintuple"}) {
    const auto event =
        Resources::Load<ZTL_Event_Asset>("course/worlds/" + std::string(name) + ".json");
    ZTL_Static::Now().ActiveEvent.SetValue(event);
    expectTimes(event->ExpMultiplier(), name);
    // The event is taken away and divided out, so the next one is not multiplied on top of it.
    ZTL_Static::Now().ActiveEvent.SetValue({});
    expected /= event->ExpMultiplier();
  }
  ZTL_Static::Now().MinigameEventSpeedMultiplier.SetValue(3);
  expectTimes(3, "the event with the king");
}

TEST(CourseLevelsTest, ARunDrawsTheTrailAndATeleportDoesNot) {
  RacingCourse game;
  Factory_Zoomtile::GetTrail("mint_ribbon")->Equip();
  InputScript::Press(KeyCode::W);
  game.Seconds(1);
  const auto trails = Road::Runner()->Owner().GetAllInChildren<TrailRenderer>();
  ASSERT_FALSE(trails.empty());
  auto length = [&trails] {  // of the longest
    float longest = 0;
    for (const Ref<TrailRenderer>& trail : trails)
      longest = std::max(longest, glm::length(trail->WorldBounds().extents));
    return longest;
  };
  const float run = length();
  InputScript::Release(KeyCode::W);
  // A trail that was not cleared would stretch over the whole jump and fail the limit of 2.
  Road::Runner()->Teleport({0, 0.3f, 200}, {1, 0, 0, 0});
  game.Frame();
  EXPECT_LT(length(), 2);
  EXPECT_GT(run, 2 * length());
}

TEST(CourseLevelsTest, ANewWorldDoesNotCutWhatEventsPay) {
  RacingCourse game;
  Data_Zoomtile::GetTeleport(1).SetValue(4);
  const double cups = Factory_Zoomtile::GetHighestUnlockedWorldDeepestStageTrophy();
  EXPECT_GT(cups, 1);
  // World 2 is now open, but the test has recorded no stage there; the amount must not fall
  // because of that.
  Data_Zoomtile::GetWorldUnlocked(2).SetValue(true);
  EXPECT_EQ(Factory_Zoomtile::GetHighestUnlockedWorldDeepestStageTrophy(), cups);
}

TEST(CourseLevelsTest, DoubledCupsAreShownAndPaidOnce) {
  RacingCourse game;
  Ref<ZTL_Return_Stage> stage = Scenes::FindFirst<ZTL_Return_Stage>();
  EXPECT_EQ(stage->RewardValue(), 25);
  ZTL_Static::Now().EntrophyMultiplier.SetValue(2);
  EXPECT_EQ(stage->RewardValue(), 50);
  EXPECT_EQ(game.Get<Text>("Finish/Reward/Text")->Content(), "+50<style=\"cup\">");
  // Feet and body may arrive in the same moment.
  for (const Ref<Collider>& part : Road::Runner()->Owner().GetAllInChildren<Collider>())
    stage->OnTriggerEnter({.other = part});
  // This is 2 from the fresh save and one reward of 50; paying once per collider would give more.
  EXPECT_EQ(Road::Cups(), 52);
}

// A straight run from a fresh save to the end of the first world.
TEST(CourseLevelsTest, TheFirstRunTakesThreeQuartersOfAMinute) {
  RacingCourse game;
  InputScript::Press(KeyCode::W);
  double seconds = 0;
  // A fresh save holds 2 cups, so a change in that number means the finish was reached; 60 seconds
  // bound a run that gets stuck.
  while (Road::Cups() == 2 && seconds < 60) {
    game.Seconds(0.5);
    seconds += 0.5;
  }
  EXPECT_NEAR(seconds, 44, 3);
  EXPECT_NEAR(Data_Zoomtile::Level().Value(), 14, 1);
}

}  // namespace
}  // namespace Game
