/*
 * Plays out visits to the bosses in the worlds' scenes and checks when they chase, warn, wait and
 * kill. Ground loads a world, switches the other racers off and places the player relative to the
 * boss's zone, so the same offsets serve every world. The tests then let game time pass and look
 * at the boss's state, the warning and whether the player is alive. Many of the waits are chosen
 * around the delays in the boss's states.
 */
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/json_fields.h"
#include "engine/text/text.h"
#include "game/character/skin/character_renderer.h"
#include "game/npc/ai.h"
#include "game/presentation/ui/ui_notification_warning.h"
#include "game/speed_course/racers/boss_zone.h"
#include "game/speed_course/racers/zoomtile_ai.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_spawner.h"
#include "game/speed_course/zoomtile_static.h"
#include "game/testing/road.h"

namespace Game {
namespace {

// The course without its racers, and the player beside a boss's ground.
struct Ground : Road {
  explicit Ground(const std::string& world, bool warns = true)
      : Road("scenes/" + world + ".scene.json") {
    if (Ref<SceneObject> racers = Find("Racers")) racers->SetActive(false);
    zone = Scenes::FindFirst<ZTL_AI_Boss_Zone>();
    boss = zone->GetInChildren<ZTL_AI>();
    // Sets the field by its described name, which turns the boss into one that chases without a
    // warning.
    if (!warns)
      JsonFields::ReadText(R"({"_isVIP": false})", JsonFields::Describing(*boss),
                           JsonFields::Unknown::Report);
    // At 12 metres from the middle the player is outside, so each test begins with an undisturbed
    // boss.
    Stand({0, 0, -12});
    Seconds(1);
  }
  void Stand(const Vec3& place) {
    Runner()->Teleport(zone->GetTransform().Position() + place, {1, 0, 0, 0});
  }
  Vec3 BossPlace() {
    return boss->AI()->Character()->GetTransform().Position() - zone->GetTransform().Position();
  }
  // Slightly more than the 2.5 metres at which a patrolling boss stops, so one that has halted
  // there counts as home.
  bool IsHome() { return std::hypot(BossPlace().x, BossPlace().z) < 2.6f; }

  Ref<ZTL_AI_Boss_Zone> zone;
  Ref<ZTL_AI> boss;
};

TEST(BossesTest, ABossKillsWhoeverEntersItsGround) {
  Ground game("World1", false);
  // An event that is only offered changes nothing.
  ZTL_Static::Now().ActiveMinigameEvent.SetValue(Shared<ZTL_MinigameEvent_Config>::Make());
  EXPECT_FALSE(Character_Renderer::HidesSpecialSkins());
  game.Keep("boss_waits");
  EXPECT_EQ(game.boss->AI()->State(), AI_State::ZTL_Boss_State_Patrol);
  game.Stand({0, 0.1f, -6});
  game.Seconds(0.2);
  EXPECT_EQ(game.boss->AI()->State(), AI_State::ZTL_Boss_State_Chasing);
  game.Keep("boss_chases");
  // The open popup keeps the player from being killed, so for 4 s the boss must hold its distance,
  // give or take a metre. Once it is closed the chase goes on to the kill.
  auto settings = Road::OpenSettings();
  game.Seconds(4);
  EXPECT_FALSE(Road::Runner()->IsDead());
  EXPECT_GT(glm::length(game.BossPlace() - Vec3(0, 0, -6)), ZTL_AI::kWaitingDistance - 1)
      << "the player must be able to get away";
  settings->Close();
  EXPECT_TRUE(game.Until([] { return Road::Runner()->IsDead(); }, 5));
  game.Keep("boss_catches");
  EXPECT_TRUE(game.Until([] { return !Road::Runner()->IsDead(); }, 5));
  EXPECT_TRUE(game.Until([&] { return game.IsHome(); }, 10));
  // A boss can't be killed by an enemy's blow.
  game.boss->AI()->Character()->Kill(Killer_Type::Enemy);
  EXPECT_FALSE(game.boss->AI()->Character()->IsDead());
}

TEST(BossesTest, TheyWarnThePlayerFirst) {
  for (const char* world : {"World1", "World2", "World3"}) {
    Ground game(world);
    // Another notification is already up and would last 9 s; the countdown has to appear
    // regardless.
    UI_Notification_Warning::Show("Something else", 9);
    game.Stand({0, 0.1f, -1.5f});
    InputScript::Press(KeyCode::W);  // right into the boss's ground
    game.Seconds(0.3);
    InputScript::Release(KeyCode::W);
    game.Seconds(1.2);
    game.Keep(std::string("boss_warns_") + world);
    const Ref<Text> warning = game.Find("Warning")->GetInChildren<Text>(true);
    // Waits for the last second of the countdown. Half a second later the boss must still be at
    // home, and only then may the player die.
    EXPECT_TRUE(game.Until([&] { return warning->Content().ends_with(" 1s!"); }, 10));
    game.Seconds(0.5);
    EXPECT_TRUE(game.IsHome());
    EXPECT_FALSE(Road::Runner()->IsDead()) << world;
    EXPECT_TRUE(game.Until([] { return Road::Runner()->IsDead(); }, 4)) << world;
    EXPECT_TRUE(game.Until([&] { return game.IsHome() && game.boss->Enemies().empty(); }, 4));
    game.Stand({0, 0.1f, -5});
    EXPECT_TRUE(game.Until(&UI_Notification_Warning::IsCountingDown, 4))
        << "on the next visit, too";
  }
}

TEST(BossesTest, TheWarningEndsWithTheVisit) {
  Ground game("World1");
  game.Stand({0, 0.1f, -5});
  const auto isWarned = [] { return UI_Notification_Warning::IsShowing(); };
  // Just under the 0.5 s of stay that bring a warning.
  EXPECT_FALSE(game.Until(isWarned, 0.45)) << "not those who only run through";
  game.Stand({0, 0.1f, -12});
  game.Seconds(0.6);
  // The second round shows that a warning taken back comes again. After 3 s the countdown is still
  // running, as it starts at about 0.5 s and lasts 5.25 s.
  for (int visit = 0; visit < 2; ++visit) {
    game.Stand({0, 0.1f, -5});
    game.Seconds(3);
    EXPECT_TRUE(UI_Notification_Warning::IsShowing());
    game.Stand({0, 0.1f, -12});
    game.Seconds(0.6);
    EXPECT_FALSE(UI_Notification_Warning::IsShowing());
  }
  EXPECT_FALSE(Road::Runner()->IsDead());

  // Behind a popup nobody reads the warning, so it begins anew.
  game.Stand({0, 0.1f, -5});
  game.Seconds(3);
  auto settings = Road::OpenSettings();
  game.Seconds(4);
  EXPECT_FALSE(UI_Notification_Warning::IsShowing());
  settings->Close();
  // A countdown begun after the popup closed takes 5.25 s, so it must still be up after 5 s. Had
  // the old one run on, the player would be dead by now.
  game.Seconds(5);
  EXPECT_TRUE(UI_Notification_Warning::IsShowing());
  EXPECT_FALSE(Road::Runner()->IsDead());
}

TEST(BossesTest, NoBlowHitsAPlayerWhoIsBackAtTheStart) {
  Ground game("World1");
  // Ten delays from 0 to 0.9 s between death and respawn, to catch the boss at different points of
  // its strike. The 15 s leave room for the warning and the chase.
  for (int moment = 0; moment < 10; ++moment) {
    game.Stand({0, 0.1f, -6});
    ASSERT_TRUE(game.Until([] { return Road::Runner()->IsDead(); }, 15));
    game.Seconds(0.1 * moment);
    ZTL_Spawner::Respawn(Road::Runner());
    game.Seconds(1);
    EXPECT_FALSE(Road::Runner()->IsDead()) << moment;
  }
}

TEST(BossesTest, NoStageLiesInABossesZone) {
  for (const char* scene : {"World1", "World2", "World3"}) {
    Ground game(scene);
    // Takes in all zones of the scene, not just the one Ground has picked. The inner loop ends at
    // the first stage number that isn't found.
    for (const Ref<ZTL_AI_Boss_Zone>& zone : Scenes::FindAll<ZTL_AI_Boss_Zone>())
      for (int stage = 2;
           Ref<SceneObject> place = game.Find("Stages/Stage " + std::to_string(stage)); ++stage)
        EXPECT_FALSE(zone->IsInsideHorizontalFast(place->GetTransform().Position()))
            << scene << " stage " << stage;
  }
}

}  // namespace
}  // namespace Game
