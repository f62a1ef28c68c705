/*
 * Plays the popups that follow a death or a fall, in the running game. Road drives the scenes; the
 * tests kill the player or open a popup, press a button and compare the saved checkpoint, the
 * cups, the runner's place and the controls. ResultTest enters the course by way of the home
 * scene, while the tower test loads each tower by itself. Waits are tuned to countdowns and
 * transitions, so a changed duration there can break a test here.
 */
#include "base/core/data/data_master.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/json_fields.h"
#include "engine/ui/screen_transition.h"
#include "game/character/attack/character_attack.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/item/factory_item.h"
#include "game/character/result/factory_result.h"
#include "game/character/result/result_revive_checkpoint.h"
#include "game/character/skin/factory_character.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/rating/rating.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/return_stage/result_revive_stage.h"
#include "game/testing/road.h"

namespace Game {
namespace {

struct ResultTest : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(game.GoHome());
    ASSERT_TRUE(game.GoToCourse());
    game.Seconds(1);
  }
  // Waits until the runner can be killed, as Kill would be too early right after a revival. The
  // ASSERTs leave just this helper, so a test goes on after a failure in it.
  void Die() {
    ASSERT_TRUE(game.Until([] { return Road::Runner()->IsKillable(); }, 5));
    Road::Runner()->Kill(Killer_Type::Other);
    ASSERT_TRUE(game.Until([] { return Parlex::PopupManager::Count() == 1; }, 5));
    game.Seconds(0.5);
  }
  // Raises the event of a button on the top popup directly, without a pointer, so it doesn't show
  // whether a finger could reach the button. TapInPopup is used where that matters.
  void Click(std::string_view button) {
    Parlex::PopupManager::Top()
        ->Owner()
        .GetTransform()
        .Find("Board/" + std::string(button))
        ->Owner()
        .Get<Button>()
        ->clicked.Raise();
  }

  bool HasControls() { return game.Find("Player/Controls/Root")->ActiveInHierarchy(); }

  Road game;
};

// Three deaths in a row, each building on the state the last one left: paid by ad, paid by cups,
// and not answered at all.
TEST_F(ResultTest, AnAdOrCupsKeepTheStageAndATimeoutLosesIt) {
  const auto place = [](int stage) { return Checkpoint_Static::Get(stage)->Place().Position(); };
  for (int stage : {2, 1}) {  // going back loses nothing
    Road::Runner()->Teleport(place(stage), {1, 0, 0, 0});
    game.Seconds(0.3);
  }
  EXPECT_EQ(Data_Checkpoint::Get().Value(), 2);
  Die();
  game.Keep("revive_stage");
  Click("Revive");  // no ad: nothing is lost, the question stays
  game.Seconds(1);
  ASSERT_TRUE(Result_Revive_Stage::HasInstance());
  EXPECT_TRUE(Road::Runner()->IsDead());
  // From here on the same click earns its reward without an ad being shown.
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  Click("Revive");
  game.Seconds(1);
  EXPECT_FALSE(Result_Revive_Stage::HasInstance());
  EXPECT_FALSE(Road::Runner()->IsDead());
  EXPECT_EQ(Data_Checkpoint::Get().Value(), 2);
  EXPECT_TRUE(HasControls());

  Die();
  // The runner died at checkpoint 2, so the popup offers stage 3; its teleport is expected at
  // index 1 of world 1.
  const Shared<ZTL_Teleport_Asset> stage = Factory_Zoomtile::GetTeleports(1)->at(1);
  const double price = stage->Price();
  // Enough to pay twice, so a double charge would show: with a price of 100 the player has 201 and
  // must keep 101, not 1.
  Data_Currency::Cup().SetValue(2 * price + 1);
  EXPECT_EQ(game.Get<Text>("Popups/Root/Revive stage/Board/Cups/Text")->Content(),
            stage->PriceStr());
  Click("Cups");
  game.Seconds(1);
  EXPECT_EQ(Road::Cups(), price + 1);
  EXPECT_FALSE(Road::Runner()->IsDead());
  EXPECT_LT(glm::distance(Road::RunnersPlace(), place(2)), 1);
  EXPECT_EQ(Data_Checkpoint::Get().Value(), 2);
  EXPECT_TRUE(HasControls());

  Data_Currency::Cup().SetValue(0);
  Die();
  Click("Cups");  // there are none: the shop comes
  // Longer than the popup's 5 seconds, yet the runner must still be dead afterwards: the countdown
  // has to rest while the shop is on top.
  game.Seconds(6);
  Parlex::PopupManager::Top()->Close();
  game.Seconds(1);
  EXPECT_TRUE(Road::Runner()->IsDead());
  // With the second above this outlasts the countdown. The timeout then revives the runner at the
  // start, with checkpoint 0.
  game.Seconds(5);  // nobody answers
  EXPECT_EQ(Parlex::PopupManager::Count(), 0);
  EXPECT_FALSE(Road::Runner()->IsDead());
  EXPECT_EQ(Data_Checkpoint::Get().Value(), 0);
  EXPECT_TRUE(HasControls());
}

TEST_F(ResultTest, TheBackKeyGivesUpButATapBesideOrTheScenesEndDoesNot) {
  Data_Checkpoint::Get().SetValue(1);
  Die();
  // A tap at the screen's corner, outside the board, must not count as an answer.
  InputScript::Click({10, 10});
  game.Seconds(0.5);
  EXPECT_TRUE(Road::Runner()->IsDead());
  InputScript::Press(KeyCode::Escape);
  // The key stays down for two frames, so that the game sees the press before the release.
  game.Frames(2);
  InputScript::Release(KeyCode::Escape);
  game.Seconds(1);
  EXPECT_EQ(Parlex::PopupManager::Count(), 0);
  EXPECT_FALSE(Road::Runner()->IsDead());

  Data_Checkpoint::Get().SetValue(1);
  Die();
  // The scene ends while the question is open. That isn't a timeout, so the checkpoint must
  // survive.
  Scenes::Load("Home");
  ASSERT_TRUE(game.GoHome());
  EXPECT_EQ(Data_Checkpoint::Get().Value(), 1);
}

TEST_F(ResultTest, TheOfferWaitsBehindTheSettingsAndDoesNotFollowThePlayerHome) {
  auto dieBehindSettings = [&] {
    ASSERT_TRUE(game.Until([] { return Road::Runner()->IsKillable(); }, 5));
    Data_Checkpoint::Get().SetValue(1);
    Road::Runner()->Kill(Killer_Type::Other);
    // Opened right after the kill, before the offer has come up; the offer must then hold back as
    // long as the settings are there.
    Road::OpenSettings();
    game.Frames(40, 0.1);
    ASSERT_FALSE(Result_Revive_Stage::HasInstance());
  };
  dieBehindSettings();
  InputScript::Tap(KeyCode::Escape);
  game.Frames(5, 0.1);
  // The first press closes the settings. This one meets no popup and must not use up the offer
  // still to come.
  InputScript::Tap(KeyCode::Escape);  // one too many
  game.Frames(5, 0.1);
  EXPECT_TRUE(Road::Runner()->IsDead());
  ASSERT_TRUE(game.Until(&Result_Revive_Stage::HasInstance, 2));
  Click("Give up");
  dieBehindSettings();
  // The way home may take longer than the rest after a popup.
  JsonFields::ReadText(R"({"duration": 4})",
                       JsonFields::Describing(*Scenes::FindFirst<ScreenTransition>(true)),
                       JsonFields::Unknown::Report);
  // With the transition set to 4 seconds, the 3 seconds of watching below end while the player is
  // still on the way, just when a late offer could slip in.
  game.TapInPopup("Home", 0);
  EXPECT_FALSE(game.Until(&Result_Revive_Stage::HasInstance, 3));
  // Confirms that the watch really took place before the scene changed.
  EXPECT_TRUE(game.IsIn("World1"));
}

TEST_F(ResultTest, TowersOfferTheWayBackToTheCheckpoint) {
  Minigame_Static::Type().SetValue(Minigame_Type::SnakeTower);
  Factory_Result::ShowReviveCheckpoint();
  // Asked for twice, shown once.
  Factory_Result::ShowReviveCheckpoint();
  EXPECT_EQ(Parlex::PopupManager::Count(), 1);
  game.Seconds(0.5);
  game.Keep("revive_checkpoint");
  // Long enough for the popup to run out and close by itself.
  game.Seconds(10.5);
  EXPECT_EQ(Parlex::PopupManager::Count(), 0);
  // Neither skin nor weapon of the killer is known here; the popup must open all the same.
  Factory_Result::ShowReviveCheckpointWithKiller({}, {});
  game.Seconds(0.5);
  game.Keep("revive_killed");
  Data_Zoomtile::IsTutorialCompleted().SetValue(true);
  Click("Give up");
  game.Seconds(0.8);
  game.Keep("rating");
  EXPECT_TRUE(Scenes::FindFirst<Rating>());
  Click("Bad");
  game.Seconds(0.5);
  // After a bad rating the question must not come again.
  EXPECT_FALSE(RatingHelper::CanShow());
}

TEST_F(ResultTest, TheDeadMaySkipACheckpoint) {
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  Data_Checkpoint::Get().SetValue(1);
  // The checkpoint isn't reset between rounds, so the order matters: "Skip" goes from 1 to 2, then
  // "Revive" and "Close" must both leave it at 2.
  for (auto [button, checkpoint] : {std::pair("Skip", 2), {"Revive", 2}, {"Close", 2}}) {
    Road::Runner()->Kill(Killer_Type::Fall);
    Factory_Result::ShowReviveSkipCheckpoint();
    game.Seconds(0.4);
    game.Keep("revive_skip");
    Click(button);
    game.Seconds(0.4);
    EXPECT_FALSE(Road::Runner()->IsDead()) << button;
    EXPECT_EQ(Data_Checkpoint::Get().Value(), checkpoint) << button;
  }
}

TEST(TowerResultTest, EachButtonLeadsToItsCheckpoint) {
  // The farthest checkpoint reached and the one where the runner stands. They differ so that the
  // result tells which of them a button used.
  constexpr int kReached = 4, kHere = 1;
  struct Case {
    bool isKilled;  // else the player has only fallen
    const char* button;
    // The value saved afterwards and the checkpoint near which the runner must stand. In the
    // MonsterTower, "Give up" keeps 4 saved but puts the runner at 1.
    int checkpoint, place;
    bool lies = false;
  };
  const std::map<std::string, std::vector<Case>> towers = {
      {"SnakeTower",
       {{false, "Revive", kReached, kReached},
        {false, "Give up", kHere, kHere},
        {false, "Revive", kReached, kReached, true},
        {false, "Give up", kHere, kHere, true},
        {true, "Revive", kReached, kReached},
        {true, "Give up", 0, 0}}},
      {"MonsterTower",
       {{false, "Revive", kReached, kReached}, {false, "Give up", kReached, kHere}}},
  };
  for (const auto& [tower, cases] : towers) {
    // Lives for one round of the loop, so each tower starts with a fresh game.
    Road game("scenes/" + tower + ".scene.json");
    game.Seconds(9);  // the camera's flight
    Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
    const auto place = [](int checkpoint) {
      return Checkpoint_Static::Get(checkpoint)->Place().Position();
    };
    for (const Case& one : cases) {
      SCOPED_TRACE(tower + " " + one.button + (one.isKilled ? " killed" : " fallen"));
      const Ref<Character>& runner = Road::Runner();
      // Gives each case the same start, whatever the last button did: alive at checkpoint 1, with
      // 4 saved.
      runner->Revive(place(kHere), {1, 0, 0, 0});
      Data_Checkpoint::Get().SetValue(kReached);
      if (one.isKilled) {
        ASSERT_TRUE(game.Until([&] { return runner->IsKillable(); }, 5));
        runner->AttackerSkin = Factory_Character::SkinDefault();
        runner->AttackerWeapon = Factory_Item::DefaultWeapon()->BaseInfo();
        runner->Kill(Killer_Type::Enemy);
        // The second kill must not open another popup; the count of exactly 1 below would fail.
        runner->Kill(Killer_Type::ObstacleBypassImmortal);  // the snake finds a dead player
      } else {
        if (one.lies) {
          // Knocks the runner down for longer than the one second that passes, so that it still
          // lies there when the popup opens.
          runner->Attack()->OnHitRope(runner, kForward);
          runner->MarkRagdoll(9);
          game.Seconds(1);
        }
        // A fall doesn't kill here, so the popup has to be called for by hand.
        Factory_Result::ShowReviveCheckpoint();
      }
      ASSERT_TRUE(game.Until([] { return Parlex::PopupManager::Count() == 1; }, 5));
      EXPECT_EQ(Result_Revive_Killed::HasInstance(), one.isKilled);
      game.Seconds(2.5);  // one button shows later than the others
      game.TapInPopup(one.button, 1);
      EXPECT_EQ(Data_Checkpoint::Get().Value(), one.checkpoint);
      EXPECT_LT(glm::distance(Road::RunnersPlace(), place(one.place)), 1);
      EXPECT_FALSE(runner->IsDead());
      EXPECT_TRUE(game.Find("Player/Controls/Root")->ActiveInHierarchy());
    }
  }
}

}  // namespace
}  // namespace Game
