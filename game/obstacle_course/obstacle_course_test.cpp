/*
 * Plays the obstacle course inside the whole game with scripted keys, touches and popups. Every
 * test comes in through the home screen, lets game time pass by frames or seconds and then reads
 * the character, the progress, the runners or the popups. The fixture holds the shared steps:
 * opening the course, putting the player on a pad and pressing a popup's button. Many waits are
 * tuned to delays of the game, such as the revival about two seconds after a death, so a change of
 * those delays changes what the tests see.
 */
#include "base/core/data/data_master.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/json_fields.h"
#include "engine/scene/template.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/factory_character.h"
#include "game/hub/factory_minigame.h"
#include "game/obstacle_course/ai.h"
#include "game/obstacle_course/ai_follow_waypoint.h"
#include "game/obstacle_course/camera_manager.h"
#include "game/obstacle_course/character.h"
#include "game/obstacle_course/character_scale.h"
#include "game/obstacle_course/easy_obby_ai.h"
#include "game/obstacle_course/easy_obby_character.h"
#include "game/obstacle_course/hazards.h"
#include "game/obstacle_course/obby_checkpoint.h"
#include "game/obstacle_course/obby_config.h"
#include "game/obstacle_course/obby_data.h"
#include "game/obstacle_course/obby_events.h"
#include "game/obstacle_course/player_obby.h"
#include "game/obstacle_course/result_win.h"
#include "game/shell/ads/ads_break.h"
#include "game/shell/loading/scene_change.h"
#include "game/testing/obby_run.h"

namespace Obby {
namespace {

struct ObstacleCourseTest : testing::Test {
  static inline const std::string kHud = "Game/Views/Obstacle course HUD";

  static Ref<Character> Player() { return ObbyRun::Player(); }
  static Vec3 Place() { return ObbyRun::Place(); }
  static int Progress() { return ObbyRun::Progress(); }

  // Fits only visits that begin at checkpoint 0, because it waits for that progress. A visit that
  // goes on at a later checkpoint has to pick the minigame itself. A failed ASSERT in here leaves
  // only this helper, and the test goes on.
  void OpenFromHome() {
    ASSERT_TRUE(game.GoHome());
    game.Keep("obby_home");
    game.Pick(Game::Minigame_Type::EasyObby);
    ASSERT_TRUE(game.Reaches([&] { return game.IsIn("ObstacleCourse") && Progress() == 0; }));
    // On a first visit the controls come on only after the opening flight, hence the long limit.
    ASSERT_TRUE(game.Until([] { return Player_Obby::Instance()->Control()->IsEnabled(); }, 10));
    game.Seconds(1);
  }

  static std::vector<Ref<EasyObby_Character>> Bots() {
    std::vector<Ref<EasyObby_Character>> bots;
    // Searches by AI because the player has an EasyObby_Character, too, and would otherwise be
    // among them.
    for (const Ref<AI>& bot : Scenes::FindAll<AI>()) bots.push_back(bot->Get<EasyObby_Character>());
    return bots;
  }

  // Lets the player drop onto a pad from just above it. The wait gives the pad time to notice the
  // landing, since callers read the progress right afterwards. A lower pad doesn't take progress
  // back.
  void PutOn(int pad) {
    Player()->Revive(EasyObby_StageManager::Checkpoint(pad)->GetTransform().Position() + kUp,
                     {1, 0, 0, 0});
    game.Seconds(0.4);
  }

  // Raises the button's event directly, without a touch. It needs an open popup with a button of
  // that name below "Board", as nothing is checked on the way.
  static void Click(std::string_view button) {
    Parlex::PopupManager::Top()
        ->Owner()
        .GetTransform()
        .Find("Board/" + std::string(button))
        ->Owner()
        .Get<Button>()
        ->clicked.Raise();
  }

  Game::Road game;
  ObbyRun run{game};
};

TEST_F(ObstacleCourseTest, ARunFromHomeToTheEndAndHomeAgain) {
  OpenFromHome();
  game.Keep("obby_start");
  // Stage 0 ends at checkpoint 1, so afterwards the arrow must point to checkpoint 2 and the text
  // must read "1/9". The last turn, stage 7, ends with "8/9" and the arrow at checkpoint 9.
  for (int stage = 0; stage < 8; ++stage) {
    ASSERT_TRUE(run.Stage(stage)) << "stage " << stage;
    game.Keep("obby_stage_" + std::to_string(stage + 1));
    const Vec3 arrow = game.Find("Pointer/Arrow")->GetTransform().Position();
    const Vec3 next = EasyObby_StageManager::Checkpoint(stage + 2)->GetTransform().Position();
    // Compares only x and z, so the height at which the arrow floats doesn't matter.
    EXPECT_LT(std::hypot(arrow.x - next.x, arrow.z - next.z), 1)
        << "the arrow points to the next checkpoint";
    EXPECT_EQ(game.Get<Text>(kHud + "/Progress/Text")->Content(), std::to_string(stage + 1) + "/9");
  }
  run.Stage(8);  // reaching its end completes the course
  run.LetGo();
  // The result comes with a delay: not at once, but within 1.5 seconds.
  EXPECT_FALSE(ResultWin::HasInstance());
  ASSERT_TRUE(game.Until([] { return ResultWin::HasInstance(); }, 1.5));
  // Completing has already reset the index to -1 here. It becomes 0 only when the next run starts.
  EXPECT_EQ(Progress(), Game::ObbyData::kNotStarted);
  game.Seconds(0.5);
  game.Keep("obby_win");
  EXPECT_FALSE(game.Find(kHud + "/Skip")->ActiveSelf()) << "an ad for nothing";

  Click("Continue");
  game.Seconds(1);
  EXPECT_EQ(Progress(), 0);
  EXPECT_LT(glm::length(Place()), 4) << "again at the start";
  for (const Ref<EasyObby_Character>& bot : Bots())
    EXPECT_LT(bot->CheckpointCurrent()->Index(), 7) << "the others start over, too";
  EXPECT_TRUE(Player()->IsGrounded());
  EXPECT_FALSE(ResultWin::HasInstance());

  // From checkpoint 8 a skip leads to the last one, 9, and must end the course as a run there
  // does. The reward is set first because a skip without it does nothing.
  PutOn(8);
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  game.Tap(kHud + "/Skip", 0);
  ASSERT_TRUE(game.Until([] { return ResultWin::HasInstance(); }, 1.5));
  game.Seconds(0.5);
  Click("Home");
  EXPECT_TRUE(game.Reaches([&] { return game.IsIn("Home"); }));
}

TEST_F(ObstacleCourseTest, AJumpBeginsInTheFrameOfItsPress) {
  OpenFromHome();
  const float ground = Place().y;
  InputScript::Tap(KeyCode::Space);
  // A single long frame. If the jump began one frame late, the player would still stand on the
  // ground at the check.
  game.Frame(0.1);
  EXPECT_GT(Place().y, ground + 0.5f);
}

TEST_F(ObstacleCourseTest, KeysAndFingersMoveThePlayerAndTurnTheView) {
  ASSERT_TRUE(game.GoHome());
  // Must be equipped before the visit, since the player loads the equipped skin in its OnStart.
  const Game::Factory_Character::Skin own = Game::Factory_Character::SkinNormal().back();
  own->UnlockAndEquip();
  OpenFromHome();
  EXPECT_EQ(Player()->Renderer()->SkinAsset(), own);
  const Transform& view = Player_Obby::Instance()->CameraManager()->CameraTransform();
  for (const auto& [key, way] :
       {std::pair(KeyCode::W, Vec3(0, 0, 1)), std::pair(KeyCode::S, Vec3(0, 0, -1)),
        std::pair(KeyCode::A, Vec3(-1, 0, 0)), std::pair(KeyCode::D, Vec3(1, 0, 0))}) {
    // Taken anew for each key, because the view may have turned while the player moved. The dot
    // product below counts only the distance covered in the wanted direction.
    const Vec3 start = Place(), goal = view.Rotation() * way;
    InputScript::Press(key);
    game.Seconds(0.5);
    EXPECT_GT(glm::dot(Place() - start, goal), 0.8f) << EnumText(key);
    InputScript::Release(key);
    // Lets the player come to rest, so the speed from this key doesn't count for the next one.
    game.Seconds(0.5);
  }
  game.Tap("Player/Controls/Root/Jump", 0.3);
  EXPECT_FALSE(Player()->IsGrounded());

  // Tells whether an input turns the view by more than 10 within a moment.
  auto turns = [&](const std::function<void()>& input) {
    const Vec3 before = view.Forward();
    input();
    game.Seconds(0.2);
    return Angle(view.Forward(), before) > 10;
  };
  EXPECT_TRUE(turns([] { InputScript::Press(KeyCode::RightArrow); }));
  InputScript::Release(KeyCode::RightArrow);
  // The turn from the arrow key must have ended, or it would pass for the effect of the finger.
  game.Seconds(1);
  EXPECT_TRUE(turns([&] {
    InputScript::TouchDown(1, {700, 400});
    // The touch and its move need separate frames, so that the second one sees a drag of 200
    // pixels.
    game.Frame();
    InputScript::TouchMove(1, {900, 400});
  }));
}

TEST_F(ObstacleCourseTest, JumpsWithoutAnyGraceTime) {
  OpenFromHome();
  // Without these two times nothing makes up for a press that gets lost between a frame and a
  // physics step. That is why the loop below tries long and short frames.
  JsonFields::ReadText(R"({"_jumpRequestBufferTime": 0, "_jumpCoyoteTime": 0})",
                       JsonFields::Describing(*Player()->Controller()),
                       JsonFields::Unknown::Report);
  for (int rate : {15, 60, 144}) {
    const float ground = Place().y;
    InputScript::Tap(KeyCode::Space);
    // About a third of a second at each rate: 5 frames at 15, 20 at 60 and 48 at 144.
    game.Frames(rate / 3, 1.0 / rate);
    EXPECT_GT(Place().y, ground + 1) << rate;
    game.Seconds(1);
  }
}

TEST_F(ObstacleCourseTest, ACharacterWedgedBetweenStepsCanJumpOut) {
  OpenFromHome();
  // With boxes of size one, the first step has its top at 20 and ends at z = 4.5. The second has
  // its top at 20.9 and begins at z = 5.3. That leaves a gap of 0.8.
  for (const Vec3& middle : {Vec3{0, 19.5f, 0}, Vec3{0, 20.4f, 9.8f}}) {
    Ref<SceneObject> step = SceneObject::Create("Step");
    step->GetTransform().SetPosition(middle);
    step->GetTransform().SetLocalScale({4, 1, 9});
    step->Add<BoxCollider>();
  }
  // Makes the player too wide to drop through the gap, so it gets stuck without being grounded.
  Player()->Scale()->SetScale(1.4f, false);
  Player()->Revive({0, 20.1f, 4.9f}, {1, 0, 0, 0});
  game.Seconds(1);
  InputScript::Tap(KeyCode::Space);
  game.Seconds(1);  // comes down between them again
  EXPECT_FALSE(Player()->IsGrounded());
  auto isOnTheNext = [&] {
    run.Towards({0, 0, 20}, false);
    // Slightly less than 20.9, the top of the higher step, and well above the lower one.
    return Player()->IsGrounded() && Place().y > 20.8f;
  };
  EXPECT_TRUE(game.Until(isOnTheNext, 2)) << Place().y << " at " << Place().z;
}

TEST_F(ObstacleCourseTest, AFallenPlayerComesBackAtTheLastCheckpoint) {
  OpenFromHome();
  ASSERT_TRUE(run.Stage(0));
  // The player must come back at the highest checkpoint reached, 1, and not at the pad it touched
  // last.
  PutOn(0);  // has walked back
  Vec3 checkpoint = EasyObby_StageManager::Checkpoint(1)->GetTransform().Position();
  ASSERT_TRUE(game.Until([&] {
    // Walks off sideways at the checkpoint's own z. The comma steers in every frame and then
    // returns whether the fall has ended in death.
    return run.Towards({50, 0, checkpoint.z}, false), Player()->IsDead();
  }));
  game.Keep("obby_dead");
  run.LetGo();
  // The revival comes about 2 seconds after the death: the player is still dead after 1.8 and
  // alive after 2.1. The key is pressed in between, to show that it isn't kept for later.
  game.Seconds(1.8);
  EXPECT_TRUE(Player()->IsDead());
  InputScript::Tap(KeyCode::Space);
  game.Seconds(0.3);
  EXPECT_FALSE(Player()->IsDead());
  EXPECT_NEAR(glm::distance(Place(), checkpoint + kUp), 0, 0.3);
  EXPECT_EQ(Progress(), 1);
  game.Seconds(0.5);
  EXPECT_TRUE(Player()->IsGrounded()) << "a key pressed before the revival makes no jump";
  game.Keep("obby_back");
  // Far below the pad right after a revival, so the check for falls must work a second time.
  Player()->Motor()->SetPositionAndRotation(checkpoint - kUp * 15.0f, {1, 0, 0, 0});
  EXPECT_TRUE(game.Until([] { return Player()->IsDead(); }, 1)) << "the next fall ends, too";

  auto skip = [&] {
    game.Tap(kHud + "/Skip", 0);
    game.Seconds(0.5);
  };
  skip();
  EXPECT_EQ(Progress(), 1) << "without a reward the stage isn't skipped";
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  skip();
  EXPECT_EQ(Progress(), 2);

  // The next visit goes on at the same checkpoint.
  Game::Factory_Minigame::BackHome();
  ASSERT_TRUE(game.Reaches([&] { return game.IsIn("Home"); }));
  // Starting the game anew shows that the progress was stored and not just kept in memory.
  game.Restart();
  ASSERT_TRUE(game.GoHome());
  // OpenFromHome() would wait in vain here, because the progress is 2 and not 0.
  game.Pick(Game::Minigame_Type::EasyObby);
  ASSERT_TRUE(
      game.Reaches([&] { return game.IsIn("ObstacleCourse") && !Game::IsSceneChanging(); }));
  EXPECT_TRUE(Player_Obby::Instance()->Control()->IsEnabled())
      << "only the first visit begins with a flight";
  EXPECT_LT(glm::distance(Place(), EasyObby_StageManager::Checkpoint(2)->GetTransform().Position()),
            2);

  // Coming down in steps is no fall.
  PutOn(7);
  // The short stand on pad 5 matters: the height of a fall must count from there, and not from pad
  // 7.
  for (int pad : {5, 0}) {
    const Vec3 place = EasyObby_StageManager::Checkpoint(pad)->GetTransform().Position();
    Player()->Motor()->SetPositionAndRotation(place + kUp * 0.2f, {1, 0, 0, 0});
    game.Seconds(0.3);
    EXPECT_FALSE(Player()->IsDead()) << pad;
  }
}

TEST_F(ObstacleCourseTest, AfterTheLastCheckpointTheNextRunStartsOver) {
  OpenFromHome();
  PutOn(9);  // leaves the last pad before the result shows
  ASSERT_EQ(Progress(), 9);
  game.OpenSettings();
  game.Seconds(0.3);
  game.TapInPopup("Home", 0);
  // Also checks the progress itself, as it waits until the 9 left behind has become 0.
  OpenFromHome();
  EXPECT_LT(glm::length(Place()), 4) << "the next visit begins anew";
  EXPECT_FALSE(Player()->IsShielded()) << "the safe moment after the settings is over";

  PutOn(9);
  game.OpenSettings();
  // Two seconds, longer than the 1.5 in which the result would otherwise come. So it is the popup
  // that holds it back.
  game.Frames(20, 0.1);
  for (int i = 0; i < 2; ++i) {  // the second press is one too many
    EXPECT_FALSE(ResultWin::HasInstance()) << i;
    InputScript::Tap(KeyCode::Escape);
    game.Frames(5, 0.1);
  }
  Player()->Die();
  ASSERT_TRUE(game.Until([] { return ResultWin::HasInstance(); }, 1.5)) << "also for the dead";
  game.Seconds(0.5);
  // Closing the result this way must start a new run, just as "Continue" does.
  InputScript::Tap(KeyCode::Escape);
  game.Seconds(1);
  EXPECT_FALSE(ResultWin::HasInstance());
  EXPECT_EQ(Progress(), 0);
  EXPECT_LT(glm::length(Place()), 4);
  PutOn(1);
  EXPECT_EQ(Progress(), 1) << "pads count again";
}

TEST_F(ObstacleCourseTest, ASkipEndsTheWaitForTheRevival) {
  OpenFromHome();
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  Player()->Die();
  // Early enough that the revival is still to come when the skip happens.
  game.Seconds(0.5);
  game.Tap(kHud + "/Skip", 0);
  game.Seconds(0.5);
  ASSERT_EQ(Progress(), 1);
  // A revival still waiting from the death would pull the player back to the pad during the next 3
  // seconds, and the last check would notice it.
  const Vec3 beside = Place() + Vec3(2, 0, 0);
  Player()->Motor()->SetPositionAndRotation(beside, {1, 0, 0, 0});
  game.Seconds(3);
  EXPECT_LT(glm::distance(Place(), beside), 1);
}

TEST_F(ObstacleCourseTest, TheThirdDeathOnAStageOffersToSkipIt) {
  OpenFromHome();
  // Each wait of 2.6 seconds covers the revival and the moment in which the offer may appear. The
  // check at the start of each turn proves that it doesn't come after the first or second death.
  auto dieThrice = [&] {
    for (int i = 0; i < 3; ++i) {
      ASSERT_FALSE(Parlex::PopupManager::Top()) << i;
      Player()->Die();
      game.Seconds(2.6);
    }
    ASSERT_TRUE(Parlex::PopupManager::Top());
  };
  dieThrice();
  Click("No thanks");
  game.Seconds(0.5);
  EXPECT_EQ(Progress(), 0);

  // Behind the settings it comes after the next death instead.
  for (int i = 0; i < 3; ++i) {
    Player()->Die();
    // The settings open right after the third death, before the offer could show. The count of 1
    // below then means that only the settings are there.
    if (i == 2) game.OpenSettings();
    game.Seconds(2.6);
  }
  EXPECT_TRUE(Player()->IsShielded()) << "revived behind the popup";
  EXPECT_EQ(Parlex::PopupManager::Count(), 1);
  Parlex::PopupManager::Top()->Close();
  // Closing the settings must not bring the offer late. Only the next death does.
  game.Seconds(3);
  ASSERT_FALSE(Parlex::PopupManager::Top());
  Player()->Die();
  game.Seconds(2.6);
  ASSERT_TRUE(Parlex::PopupManager::Top());
  Click("Skip");
  game.Seconds(0.5);
  EXPECT_EQ(Progress(), 0) << "there is no ad";
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  // Works on the same popup as before, so a skip without an ad must have left it open.
  Click("Skip");
  game.Seconds(0.5);
  EXPECT_EQ(Progress(), 1);

  // Deaths before a new checkpoint don't count.
  for (int pad : {1, 1, 2}) {
    PutOn(pad);
    Player()->Die();
    game.Seconds(2.6);
  }
  EXPECT_FALSE(Parlex::PopupManager::Top());
}

TEST_F(ObstacleCourseTest, APlayerWithoutControlsStandsStill) {
  OpenFromHome();
  InputScript::Press(KeyCode::W);
  game.Seconds(0.2);
  // The key stays down on purpose. Disabling must send empty inputs, or the controller would go on
  // with the last ones.
  Player_Obby::Instance()->Control()->SetEnabled(false);
  game.Seconds(1);
  EXPECT_EQ(Player()->Motor()->BaseVelocity(), Vec3(0));
  EXPECT_FALSE(Player()->IsDead());
}

TEST_F(ObstacleCourseTest, OnALadderTheLimbsMoveAsLongAsItClimbsAndADeathEndsIt) {
  OpenFromHome();
  // Sets where the player is revived. The death in comesBack() then brings it to pad 6, in front
  // of the ladder.
  Player()->Get<EasyObby_Character>()->SetCheckpointCurrent(EasyObby_StageManager::Checkpoint(6));
  auto comesBack = [&] {
    Player()->Die();
    game.Seconds(3);
    return Player()->IsGrounded();
  };
  ASSERT_TRUE(comesBack());
  InputScript::Press(KeyCode::W);
  const float ground = Place().y;
  ASSERT_TRUE(game.Until([&] { return Place().y > ground + 1; }, 3));
  EXPECT_TRUE(game.MovesLimbs(Player()));
  InputScript::Release(KeyCode::W);
  game.Seconds(0.5);
  // Hanging on the ladder without a key must hold the limbs still.
  EXPECT_FALSE(game.MovesLimbs(Player()));
  // The player is still on the ladder here. If the death didn't end the climbing, it wouldn't
  // stand on the ground after the revival.
  EXPECT_TRUE(comesBack());

  // A ladder leads down, too, and a jump leaves it.
  InputScript::Press(KeyCode::W);
  ASSERT_TRUE(game.Until([&] { return Place().y > ground + 2; }, 3));
  InputScript::Release(KeyCode::W);
  InputScript::Press(KeyCode::S);
  game.Seconds(0.2);
  InputScript::Release(KeyCode::S);
  const Vec3 place = Place();
  // It let go at about 2 above the ground, so less than 1.9 proves that it went down.
  EXPECT_LT(place.y, ground + 1.9f);
  // Held during the jump, so the jump must leave the ladder even while the player pushes towards
  // it.
  InputScript::Press(KeyCode::W);
  InputScript::Tap(KeyCode::Space);
  game.Seconds(0.2);
  EXPECT_GT(Place().x, place.x + 0.5f);
}

TEST_F(ObstacleCourseTest, AJumpCountsJustBeforeTheLandingAndAfterTheEdge) {
  OpenFromHome();
  auto isRising = [] { return Player()->Motor()->BaseVelocity().y > 5; };
  // Asks as an ad break does. The player's listener refuses while the character is dead or in the
  // air.
  auto mayAdsCome = [] {
    bool isOK = true;
    Game::AdsBreak_Static::EventAsked().Raise(isOK);
    return isOK;
  };
  EXPECT_TRUE(mayAdsCome());
  InputScript::Tap(KeyCode::Space);
  game.Seconds(0.5);
  EXPECT_FALSE(mayAdsCome());
  // Pressed shortly before the landing. It must do nothing in the air but be remembered until the
  // ground is reached.
  InputScript::Tap(KeyCode::Space);
  game.Frame();
  EXPECT_FALSE(isRising()) << "there is no second jump in the air";
  EXPECT_TRUE(game.Until(isRising, 0.4)) << "but one at the landing";

  game.Seconds(1.5);
  // Walks over the edge until the player is half a unit below the ground. It is falling then, but
  // the press still comes within the grace time.
  ASSERT_TRUE(game.Until([&] { return run.Towards({50, 0, 0}, false), Place().y < -0.5f; }, 5));
  InputScript::Tap(KeyCode::Space);
  game.Frames(3);
  EXPECT_TRUE(isRising());
}

TEST_F(ObstacleCourseTest, BehindAPopupThePlayerIsSafeAndHangsInTheAir) {
  OpenFromHome();
  // Compares the place only at the end, so a push that is undone in time would go unnoticed. With
  // 0 seconds it checks only that the player is alive.
  auto staysFor = [&](double seconds) {
    const Vec3 place = Place();
    game.Seconds(seconds);
    return !Player()->IsDead() && glm::distance(Place(), place) < 0.3f;
  };
  auto findBar = [] {
    for (const Ref<PlatformKill>& one : Scenes::FindAll<PlatformKill>())
      if (one->Owner().Name() == "Bar") return one;
    // Spelled out because both returns of this lambda must have the same type. It is empty if
    // there is no such bar.
    return Ref<PlatformKill>();
  };
  game.OpenSettings();
  game.Seconds(0.3);
  InputScript::Tap(KeyCode::Space);
  game.Frame();
  Parlex::PopupManager::Top()->CloseForced(true);
  game.Seconds(0.2);
  EXPECT_TRUE(Player()->IsGrounded()) << "a key pressed behind it makes no jump";

  // The parent is the point around which the bar turns. The player is put 1.8 beside it, in the
  // bar's way.
  const Vec3 sweeper = findBar()->GetTransform().Parent()->Position();
  for (bool jumps : {false, true}) {
    Player()->Revive(sweeper + Vec3(1.8f, 0.2f, 0), {1, 0, 0, 0});
    Ref<Parlex::Popup> popup = game.OpenSettings();
    game.OpenSettings()->CloseForced(true);  // the one below still protects
    game.Seconds(0.5);
    // In the second round the player jumps between two popups, so the new one catches it in the
    // air and must keep it hanging there.
    if (jumps) {
      popup->CloseForced(true);
      InputScript::Tap(KeyCode::Space);
      game.Seconds(0.3);
      ASSERT_FALSE(Player()->IsGrounded());
      popup = game.OpenSettings();
      game.Frame();
    }
    EXPECT_TRUE(staysFor(7)) << jumps;  // longer than the bar needs for a turn
    popup->Close();
    // A player in the air begins to fall as soon as the popup closes, so in that round its place
    // can't be checked over time.
    EXPECT_TRUE(staysFor(jumps ? 0 : 1)) << jumps;
    EXPECT_TRUE(game.Until([] { return Player()->IsDead(); }, 8)) << jumps;
    game.Seconds(2.5);
  }

  // A ball rolls through a player who is safe.
  PutOn(4);
  Player()->Revive(game.Find("Stages/Stairs/Step 2")->GetTransform().Position() + kUp * 0.2f,
                   {1, 0, 0, 0});
  game.OpenSettings();
  game.Seconds(0.3);
  EXPECT_TRUE(staysFor(6));
  Parlex::PopupManager::Top()->Close();
  EXPECT_TRUE(game.Until([] { return Player()->IsDead(); }, 8));
  game.Seconds(2.5);

  // A wind blows only at the last who came in.
  for (const Ref<EasyObby_Character>& bot : Bots()) DestroyNow(Ref(&bot->Owner()));
  const Transform& wind = Scenes::FindAll<AreaForce>().front()->GetTransform();
  // The place is given in the wind's own coordinates, so the test doesn't depend on where it
  // stands on the course.
  Player()->Revive(wind.PointToWorld({0, 0.1f, 4}), {1, 0, 0, 0});
  Ref<Parlex::Popup> popup = game.OpenSettings();
  game.Seconds(0.5);
  EXPECT_TRUE(staysFor(3));
  popup->Close();
  // The protection lasts a moment longer than the popup. Only after that may the wind move the
  // player.
  EXPECT_TRUE(staysFor(1));
  EXPECT_FALSE(staysFor(2));
  PutOn(8);
  EXPECT_TRUE(staysFor(1)) << "the wind ends";
}

TEST_F(ObstacleCourseTest, InSomeVisitsSomebodyStartsBesideThePlayer) {
  // Makes one visit with frames of the given length and tells whether a runner stood within 8
  // units of the player at its beginning.
  auto startsWithSomebody = [&](double frame) {
    EXPECT_TRUE(game.GoHome());
    game.Pick(Game::Minigame_Type::EasyObby);
    while (!game.IsIn("ObstacleCourse") || Game::IsSceneChanging()) game.Frame(frame);
    const bool isNear = std::ranges::any_of(Bots(), [](const auto& bot) {
      return glm::distance(bot->GetTransform().Position(), Place()) < 8;
    });
    Game::Factory_Minigame::BackHome();
    return isNear;
  };
  // In long frames, there are physics steps before the runners' start.
  for (double frame : {1.0 / 60, 0.1}) {
    // Whether somebody starts there changes from visit to visit, so it tries again. Eleven visits
    // in a row without anybody fail the test.
    int visits = 1;
    while (!startsWithSomebody(frame)) ASSERT_LT(++visits, 12) << frame;
  }
}

TEST_F(ObstacleCourseTest, BotsRunNearThePlayer) {
  OpenFromHome();
  const std::vector<Ref<EasyObby_Character>> bots = Bots();
  EXPECT_EQ(bots.size(), 6);
  int runs = 0;  // from one checkpoint to the next
  std::map<uint32_t, int> at;
  for (int frame = 0; frame < 60 * 40; ++frame) {
    game.Frame();
    for (const Ref<EasyObby_Character>& bot : bots) {
      int index = bot->CheckpointCurrent()->Index();
      // Counts only a step of exactly one by a living runner. From 3 to 4 is a run, while from 3
      // to 7 means that it was moved. The first sight of a runner has nothing to compare with and
      // doesn't count.
      if (at.contains(bot.Id()) && index == at[bot.Id()] + 1 && !bot->Character()->IsDead()) ++runs;
      at[bot.Id()] = index;
    }
    if (frame == 60) game.Keep("obby_bots");
  }
  // More than one run for each of the six on average.
  EXPECT_GT(runs, 6);

  // Changes only the stored progress and leaves the player where it is. The runners must therefore
  // go by the checkpoint when the restart is posted.
  EasyObby_Static::CheckpointIndex().SetValue(7);
  Parlex::StaticBus<Event_Obby_Restart>::Post();
  for (const Ref<EasyObby_Character>& bot : bots)
    EXPECT_GE(bot->CheckpointCurrent()->Index(), 5) << "it goes on where the player is";
}

TEST_F(ObstacleCourseTest, BotsThatHaveFinishedGoOnNearThePlayer) {
  OpenFromHome();
  int beside = 0;  // appeared there out of nothing, or where the player might have run meanwhile
  for (const Ref<EasyObby_Character>& bot : Bots())
    bot->Character()->EventRevive().Add(nullptr, [&beside, bot] {
      beside += glm::distance(bot->GetTransform().Position(), Place()) < 19;
    });
  // With the player at pad 6, finished runners must soon go on elsewhere. At pad 7 more than three
  // of them must still be at the end.
  for (const auto& [player, stay] : {std::pair(6, false), {7, true}}) {
    const Transform& pad = EasyObby_StageManager::Checkpoint(player)->GetTransform();
    Player()->Revive(pad.Position() + kUp, pad.Rotation());
    game.Seconds(0.5);
    for (const Ref<EasyObby_Character>& bot : Bots()) {
      bot->SetCheckpointCurrent(EasyObby_StageManager::Checkpoint(9));
      bot->Revive();
    }
    game.Seconds(5);
    const auto finished = std::ranges::count_if(
        Bots(), [](const auto& bot) { return bot->CheckpointCurrent()->Index() == 9; });
    EXPECT_EQ(finished > 3, stay) << player;
  }
  for (int i = 0; i < 3; ++i) {  // nor where a dead player comes back
    // Dies high above the course, so the place of death and the place of the revival lie far
    // apart. Runners revived at about the same time must keep away from the player's new place.
    Player()->Revive(Place() + kUp * 30.0f, {1, 0, 0, 0});
    Player()->Die();
    for (const Ref<EasyObby_Character>& bot : Bots()) bot->Character()->Die();
    game.Seconds(2.5);
  }
  // All of them must be visible again after their deaths.
  for (const Ref<EasyObby_Character>& bot : Bots())
    EXPECT_TRUE(bot->Character()->Renderer()->Skin()->Owner().ActiveInHierarchy());
  EXPECT_EQ(beside, 0);
}

TEST_F(ObstacleCourseTest, ABotWithoutStagesFollowsTheWaypoints) {
  OpenFromHome();
  Ref<SceneObject> way = SceneObject::Create("Way");
  for (float x : {-3.0f, 3.0f}) {
    Ref<SceneObject> place = SceneObject::Create("Place", &way->GetTransform());
    place->GetTransform().SetPosition({x, 0, 0});
    place->Add<AIWaypoint>();
  }
  std::vector<Ref<AIWaypoint>> places = way->GetAllInChildren<AIWaypoint>();
  // The two places lead to each other, so the bot walks to and fro without end.
  places[0]->SetNext({places[1]});
  places[1]->SetNext({places[0]});
  way->Add<AIWaypointManager>();
  // Takes the player out of the way, so that it can't disturb the bot.
  Player()->SetEnabled(false);
  Player()->GetTransform().SetPosition({0, 50, 0});

  Ref<SceneObject> bot = Clone(Template::Load("obstacle_course/bot.template.json"));
  bot->Add<AIFollowWaypoint>();
  bot->Get<Character>()->Revive({-2, 0.2f, 1}, {1, 0, 0, 0});
  for (float x : {-3.0f, 3.0f, -3.0f})
    EXPECT_TRUE(
        game.Until([&] { return std::abs(bot->GetTransform().Position().x - x) < 0.6f; }, 8));
}

TEST_F(ObstacleCourseTest, ALargePlayerIsFastAndJumpsHigh) {
  OpenFromHome();
  // These are references, so later checks read the new values, while the numbers below keep those
  // of the normal size.
  const Motor& motor = *Player()->Motor();
  const CharacterKC& controller = *Player()->Controller();
  const float height = motor.CapsuleHeight(), speed = controller.GroundMoveSpeedMax(),
              jump = controller.JumpUpSpeed();
  // Moves a finger along the size slider at x = 1227. Press, move and release fall into separate
  // frames, and each drag starts about where the last one left the knob.
  auto drag = [&](float from, float to) {
    InputScript::TouchDown(1, {1227, from});
    game.Frame();
    InputScript::TouchMove(1, {1227, to});
    game.Frame();
    InputScript::TouchUp(1);
    game.Seconds(0.5);
  };
  drag(355, 560);
  game.Keep("obby_large");
  EXPECT_NEAR(motor.CapsuleHeight(), 2 * height, 0.01);
  EXPECT_NEAR(controller.GroundMoveSpeedMax(), 2 * speed, 0.01);
  EXPECT_NEAR(controller.JumpUpSpeed(), 2 * jump, 0.01);
  drag(530, 240);
  game.Keep("obby_small");
  EXPECT_NEAR(motor.CapsuleHeight(), height / 2, 0.01);
  // Half the size doesn't mean half the speed: a small player keeps the normal one.
  EXPECT_NEAR(controller.GroundMoveSpeedMax(), speed, 0.01);

  Ref<SceneObject> ceiling = SceneObject::Create("Ceiling");
  // A box of size one reaches half a unit down from its middle, so its underside is 0.8 above the
  // player's place. The capsule may grow to about that height and no further.
  ceiling->GetTransform().SetPosition(Place() + kUp * 1.3f);
  ceiling->Add<BoxCollider>();
  drag(280, 560);
  EXPECT_LT(motor.CapsuleHeight(), 0.82f) << "there is no room to grow";
}

}  // namespace
}  // namespace Obby
