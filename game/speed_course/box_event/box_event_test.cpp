/*
 * Plays the box event from start to finish in a running course and checks what the player would
 * notice. The fixture enters the course, opens a box beside the player and hands out the chaser
 * and the boss, which replace each other during an event. Since time passes only when a test
 * advances the game, the tests interleave moving the player, letting seconds or frames go by and
 * looking at the scene. Between them they cover escape and payment, being caught, death, the
 * finish and the return of the boxes.
 */
#include "game/speed_course/box_event/box_event.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "game/character/character_events.h"
#include "game/character/motor/character_kc.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/box_event/box.h"
#include "game/speed_course/box_event/box_boss.h"
#include "game/speed_course/box_event/chaser.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/racers/zoomtile_ai.h"
#include "game/speed_course/zoomtile_static.h"
#include "game/testing/road.h"

namespace Game {
namespace {

// The usual config doubles the base and drops what is left of a cup: 40 pays 80, while 1.25 would
// make 2.5 and pays 2. The unset config already pays 100 for a base of 1.
TEST(BoxEventConfigTest, PaysWholeCups) {
  ZTL_BoxEvent_Config usual;
  EXPECT_EQ(usual.RewardFor(40), 80);
  EXPECT_EQ(usual.RewardFor(1.25), 2);
  EXPECT_EQ(ZTL_BoxEvent_Config::Unset()->RewardFor(1), 100);
}

struct BoxEventTest : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(game.GoHome());
    Data_Zoomtile::IsTutorialCompleted().SetValue(true);
    ASSERT_TRUE(game.GoToCourse());
    game.Seconds(1);
    // This has to run before a box is opened, because the chaser carries a ZTL_AI as well. One
    // that appears later is not in this list and stays active.
    for (const Ref<ZTL_AI>& npc : Scenes::FindAll<ZTL_AI>()) npc->Owner().SetActive(false);
  }
  Ref<SceneObject> Box(int number) { return game.Find("Boxes/Box " + std::to_string(number)); }
  static bool IsThere(const Ref<SceneObject>& box) {
    // Looks at the child "Present" and its own flag, so a box object that is still in the scene
    // can count as gone.
    return box->GetTransform().Find("Present")->Owner().ActiveSelf();
  }
  static Ref<ZTL_BoxEvent_Chaser> Chaser() { return Scenes::FindFirst<ZTL_BoxEvent_Chaser>(); }
  static Ref<ZTL_BoxEvent_Boss> Boss() { return Scenes::FindFirst<ZTL_BoxEvent_Boss>(); }
  void PressOpen() {
    // The box takes a click only from a player beside it, so the teleport comes first and the 0.6
    // seconds let the box notice the player. It returns without waiting for the chaser, which lets
    // a test step in while the lid moves.
    Road::Runner()->Teleport(Box(1)->GetTransform().Position() + Vec3(2.4f, 0.1f, 0), {1, 0, 0, 0});
    game.Seconds(0.6);
    game.Keep("box");
    game.Get<Button>("Boxes/Box button/Button")->clicked.Raise();
  }
  void Open() {
    PressOpen();
    ASSERT_TRUE(game.Until([] { return static_cast<bool>(Chaser()); }, 3));
  }

  // Opens a box and waits until the boss chases the player.
  void MeetTheBoss() {
    Open();
    Road::Runner()->IsHitImmune = true;
    // Waiting for the boss to exist would be too early, as it rests first. The chase has begun
    // once its end time lies ahead of the clock; until then the player keeps its distance.
    ASSERT_TRUE(game.Until(
        [] {
          if (Boss()) Flee(Boss()->GetTransform().Position());
          return ZTL_Static::Now().BoxEventChaseEndTime.Value() > Clock::Time();
        },
        20));
  }

  // Keeps the player at the other end of the course.
  static void Flee(const Vec3& from) {
    // Acts only within 20 metres along z, and the new place is then at least 150 metres off. With
    // the pursuer at 200 and the player at 190, the player goes to 20; with the pursuer at 100 and
    // the player at 110, it goes to 330.
    if (std::abs(from.z - Road::RunnersPlace().z) < 20)
      Road::Runner()->Teleport({0, 0.3f, from.z > 170 ? 20.0f : 330.0f}, {1, 0, 0, 0});
  }

  Road game;
};

TEST_F(BoxEventTest, EscapingTheBossPaysAndTheBoxesComeBack) {
  Data_Zoomtile::Level().SetValue(60);
  Data_Zoomtile::GetTeleport(1).SetValue(5);
  // Worked out after the level and the teleport are set, since the base depends on the progress.
  // The chaser's Init stores the same Factory_Zoomtile figure as the base of the event.
  const double reward =
      ZTL_BoxEvent_Manager::ConfigOf(Scenes::FindFirst<ZTL_BoxEvent_Manager>())
          ->RewardFor(Factory_Zoomtile::GetHighestUnlockedWorldDeepestStageTrophy());
  Open();
  game.Seconds(0.7);
  EXPECT_LT(glm::distance(Chaser()->GetInChildren<Character>()->GetTransform().Position(),
                          Box(1)->GetTransform().Position()),
            3);
  // Opening one box takes the others away too.
  EXPECT_FALSE(IsThere(Box(1)));
  EXPECT_FALSE(IsThere(Box(2)));
  game.Keep("chaser");
  auto isDown = [] { return Road::Runner()->Renderer()->Skin()->IsRagdollActive(); };
  ASSERT_TRUE(game.Until(isDown, 10));
  game.Keep("chaser_hits");
  ASSERT_TRUE(game.Until(
      [&] {
        if (Chaser()) Flee(Chaser()->GetTransform().Position());
        return static_cast<bool>(Boss());
      },
      14));
  game.Seconds(0.3);
  game.Keep("box_boss");
  const Ref<Character> boss = Boss()->GetInChildren<Character>();
  boss->Kill(Killer_Type::Other);  // as when it falls into a gap
  // No frame passes after Kill, so the boss must be back within that call, between 8.8 and 13.2
  // metres from the player.
  EXPECT_NEAR(glm::distance(boss->GetTransform().Position(), Road::RunnersPlace()), 11, 2.2);
  // Only the player's death ends the chase.
  Parlex::StaticBus<Event_Character_Dead>::Post({.character = boss});

  const double cups = Road::Cups();
  auto settings = Road::OpenSettings();
  // The open settings have to hold the chase. The boss is still there after 35 seconds, yet once
  // they are closed the chase must end within 34.
  game.Seconds(35);  // longer than any chase
  ASSERT_TRUE(Boss());
  EXPECT_LT(boss->Controller()->StableMoveSpeedMax(),
            Road::Runner()->Controller()->StableMoveSpeedMax())
      << "the player can escape";
  settings->Close();
  ASSERT_TRUE(game.Until(
      [&] {
        if (Boss()) Flee(Boss()->GetTransform().Position());
        return !Boss();
      },
      34));
  EXPECT_EQ(Road::Cups(), cups + reward);
  EXPECT_FALSE(ZTL_Static::Now().IsBoxEventOn.Value());
  EXPECT_FALSE(IsThere(Box(2)));
  // After an escape the boxes are due in 30 to 45 seconds, so 46 covers the longest wait.
  EXPECT_TRUE(game.Until([this] { return IsThere(Box(2)); }, 46));
}

TEST_F(BoxEventTest, BoxesOfTheLastChaseStayAwayFromTheNext) {
  Data_Zoomtile::Level().SetValue(60);
  Scenes::FindFirst<ZTL_BoxEvent_Manager>()->OnEventEnded();  // they are due in 30 to 45 seconds
  // Leaves 12 to 27 seconds of the old wait, so the boxes fall due in the middle of the new chase,
  // where Box 2 must stay away.
  game.Seconds(18);
  Open();
  const double cups = Road::Cups();
  ASSERT_TRUE(game.Until(
      [&] {
        if (Chaser()) Flee(Chaser()->GetTransform().Position());
        if (Boss()) Flee(Boss()->GetTransform().Position());
        EXPECT_FALSE(IsThere(Box(2)));
        // This cannot come true between the two pursuers, because the chaser creates the boss
        // before it destroys itself.
        return !Chaser() && !Boss();
      },
      60));
  EXPECT_EQ(Road::Cups(), cups + 2);
}

TEST_F(BoxEventTest, ABoxThatPopsUpAnewCannotBeOpenedFromAfar) {
  const Ref<ZTL_BoxEvent_BoxObj> box = Box(1)->Get<ZTL_BoxEvent_BoxObj>();
  const Vec3 beside = Box(1)->GetTransform().Position() + Vec3(2.4f, 0.1f, 0);
  Road::Runner()->Teleport(beside, {1, 0, 0, 0});
  game.Seconds(0.6);
  // The reset happens while the player stands beside the box. After the player has moved 10 metres
  // away, the box must not go by what it knew before the reset, so a click raised from code has to
  // do nothing.
  box->ResetBox();
  game.Frames(2);
  Road::Runner()->Teleport(beside - Vec3(0, 0, 10), {1, 0, 0, 0});
  game.Seconds(0.6);
  game.Get<Button>("Boxes/Box button/Button")->clicked.Raise();
  EXPECT_FALSE(box->IsOpen());
}

TEST_F(BoxEventTest, TheBossFindsThePlayerStanding) {
  Open();
  ASSERT_TRUE(game.Until(
      [] {
        // Hits the player again at each check, right up to the change, so that the boss would find
        // it lying down if nothing set it upright.
        if (Chaser()) Road::Runner()->OnHit();
        return static_cast<bool>(Boss());
      },
      14));
  EXPECT_EQ(Road::Runner()->State(), Character_State::Alive);
  Road::Runner()->Teleport(Boss()->GetTransform().Position(), {1, 0, 0, 0});
  game.Frames(5);
  EXPECT_TRUE(Boss()) << "while it rests, it catches nobody";
  Road::Runner()->Kill(Killer_Type::Other);
  game.Frames(2);
  EXPECT_FALSE(Boss()) << "the chase is over";
}

TEST_F(BoxEventTest, TheBossCatchesAPlayerWhoRanIntoItBehindAShield) {
  MeetTheBoss();
  const Ref<Character> player = Road::Runner();
  player->SetShield(0.1f);
  // The contact begins under a shield of 0.1 seconds, which must outlast the three frames. The
  // player then stays put, so the boss has to catch it without a new contact. Hit immunity is
  // still on from MeetTheBoss and must not prevent that.
  player->Teleport(Boss()->GetInChildren<Character>()->GetTransform().Position(), {1, 0, 0, 0});
  game.Frames(3);
  ASSERT_TRUE(Boss());
  EXPECT_TRUE(game.Until([] { return !Boss(); }, 2));
}

TEST_F(BoxEventTest, TheBossCanGoInItsFirstSteps) {
  MeetTheBoss();
  game.Frames(3);
  const Ref<Character> boss = Boss()->GetInChildren<Character>();
  // Keeps the boss in its place and turns it at once to where it wants to look, just before the
  // chase is ended.
  boss->Teleport(boss->GetTransform().Position(), LookRotation(boss->Controller()->LookInput()));
  Road::Runner()->Kill(Killer_Type::Other);
  game.Frames(2);
  EXPECT_FALSE(Boss());
}

TEST_F(BoxEventTest, OnAWeakDeviceTheBossAlsoComesFromBehindTheCamera) {
  game.SetDevice(DeviceFacts{.isMobile = true, .graphicsName = "Mali-G52", .systemMemory = 2048});
  game.Restart();
  // The restart leaves the course, so the fixture's preparation has to be repeated on the weak
  // device before a box can be opened.
  SetUp();
  MeetTheBoss();
  Road::Runner()->Teleport(Boss()->GetTransform().Position() + Vec3(0, 0, 14), {1, 0, 0, 0});
  Parlex::StaticBus<Event_Camera_Reset>::Post();
  EXPECT_TRUE(game.Until([] { return !Boss(); }, 8));
}

TEST_F(BoxEventTest, DeathAndTheFinishEndTheChaseAtOnce) {
  Open();
  Road::Runner()->Kill(Killer_Type::Other);
  game.Frames(2);
  EXPECT_FALSE(Chaser());
  // After a death the box is back within two frames, unlike after an escape.
  EXPECT_TRUE(IsThere(Box(1)));

  // Also while the lid still moves.
  ASSERT_TRUE(game.Until([] { return Road::Runner()->IsKillable(); }, 5));
  PressOpen();
  game.Seconds(0.3);
  Road::Runner()->Kill(Killer_Type::Other);
  // The player dies after the click but before the chaser is out, so here the wait must fail: no
  // chaser may follow.
  EXPECT_FALSE(game.Until([] { return static_cast<bool>(Chaser()); }, 2));

  // A revived player can be shielded for a while; the next part starts only when it can be killed
  // again.
  ASSERT_TRUE(game.Until([] { return Road::Runner()->IsKillable(); }, 5));
  Open();
  Road::Runner()->Teleport(game.Find("Finish/Stage")->GetTransform().Position(), {1, 0, 0, 0});
  game.Frames(5);
  // A small z shows that the finish has taken the player back to the start.
  EXPECT_LT(Road::RunnersPlace().z, 12);
  EXPECT_FALSE(Chaser());
}

}  // namespace
}  // namespace Game
