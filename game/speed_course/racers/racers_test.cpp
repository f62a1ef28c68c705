/*
 * Lets the computer's racers run in the real scenes and checks their laps, their levels, where
 * they come back, and that they leave the player's buttons and treadmills alone. Bosses use the
 * same ZTL_AI, so several tests tell racers apart by their having no boss zone. Events such as
 * revival and death are counted in callbacks while game time passes, and the totals are compared
 * afterwards.
 */
#include <set>

#include "game/npc/ai.h"
#include "game/speed_course/racers/treadmill_runner.h"
#include "game/speed_course/racers/zoomtile_ai.h"
#include "game/speed_course/stations/treadmill.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_spawner.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(RacersTest, RunLapAfterLapBesideThePlayer) {
  Road game;
  ASSERT_TRUE(game.GoHome() && game.GoToCourse());
  auto racers = Scenes::FindAll<ZTL_AI>();
  std::erase_if(racers, [](const Ref<ZTL_AI>& npc) { return npc->BossZone(); });
  ASSERT_EQ(racers.size(), 8u);
  // Holds ids, so a racer that comes back twice counts once and four different ones are needed
  // below.
  std::set<uint32_t> returned;
  for (const Ref<ZTL_AI>& racer : racers) {
    const Ref<Character>& character = racer->AI()->Character();
    const int level = character->GetCached<ZTL_Character>()->Level().Value();
    EXPECT_GE(level, 25);
    EXPECT_LT(level, 150);
    character->EventRevive().Add(racer.Get(), [&returned, racer] {
      returned.insert(racer.Id());
      const Vec3 place = racer->AI()->Character()->GetTransform().Position();
      // Nobody may come back on top of the player.
      EXPECT_GT(glm::distance(place, Road::RunnersPlace()), 1);
    });
  }
  InputScript::Press(KeyCode::W);
  game.Seconds(1);
  game.Keep("racers_start");
  game.Seconds(4);
  game.Keep("racers_run");
  InputScript::Release(KeyCode::W);
  EXPECT_LT(glm::distance(game.Find("Pet")->GetTransform().Position(), Road::RunnersPlace()), 3);
  EXPECT_TRUE(game.Until([&] { return returned.size() >= 4; }, 30));

  const Ref<Character>& killed = racers[0]->AI()->Character();
  killed->Kill(Killer_Type::Other);
  EXPECT_TRUE(killed->IsDead());
  // A racer killed along the way has to be up again within a second.
  EXPECT_TRUE(game.Until([&] { return !killed->IsDead(); }, 1));
}

TEST(RacersTest, TakeNoButtonFromThePlayerWhenTheyRunPast) {
  Road game("scenes/World1.scene.json");
  game.Seconds(2);
  Ref<Character> racer;
  for (const Ref<ZTL_AI>& npc : Scenes::FindAll<ZTL_AI>())
    if (!npc->BossZone()) racer = npc->AI()->Character();
  for (auto [place, button] : {std::pair("Gym/Double run", "Treadmill button/Button"),
                               {"Boxes/Box 1", "Boxes/Box button/Button"}}) {
    const Vec3 there = game.Find(place)->GetTransform().Position() + Vec3(0, 0.3f, 0);
    Road::Runner()->Teleport(there, {1, 0, 0, 0});
    game.Seconds(0.4);
    // The racer joins the player on the same spot and is then taken away. Its leaving must not
    // hide the button that the player, who is still there, has brought up. The pauses give the
    // contacts time to register.
    racer->Teleport(there, {1, 0, 0, 0});
    game.Seconds(0.4);
    racer->Teleport({0, 0.3f, 20}, {1, 0, 0, 0});
    game.Seconds(0.2);
    EXPECT_TRUE(game.Find(button)->ActiveInHierarchy()) << place;
  }
}

TEST(RacersTest, NoneStaysFarFromThePlayer) {
  Road game("scenes/World1.scene.json");
  game.Seconds(1);
  const auto isBehind = [](const Ref<ZTL_AI>& racer) {
    return !racer->BossZone() && racer->AI()->Character()->GetTransform().Position().z < 60;
  };
  // Makes sure that somebody is behind at first, or the next check would pass without anyone
  // having moved.
  EXPECT_TRUE(std::ranges::any_of(Scenes::FindAll<ZTL_AI>(), isBehind));
  const Vec3 lastStage = game.Find("Stages/Stage 5")->GetTransform().Position();
  // With the player at the last stage, every racer must be past z = 60 within a second.
  Road::Runner()->Teleport(lastStage, {1, 0, 0, 0});
  EXPECT_TRUE(
      game.Until([&] { return std::ranges::none_of(Scenes::FindAll<ZTL_AI>(), isBehind); }, 1));

  // A present's boss that has caught the player leaves him the stage that he had reached.
  ZTL_Spawner::Respawn(Road::Runner());
  const auto isAhead = [&](const Ref<ZTL_AI>& racer) {
    return racer->AI()->Character()->GetTransform().Position().z > lastStage.z + 5;
  };
  // A few frames for the racers to follow the player back before they are checked.
  game.Frames(3);
  // Success means that the condition stays false, so this waits out the full 5 s. A racer more
  // than 5 metres past the last stage would have been left behind there.
  EXPECT_FALSE(
      game.Until([&] { return std::ranges::any_of(Scenes::FindAll<ZTL_AI>(), isAhead); }, 5));
}

TEST(RacersTest, NobodyAppearsBeforeAPlayerAtTheStart) {
  Road game("scenes/World1.scene.json");
  game.Seconds(2);
  int came = 0, seen = 0;  // only those that come to the start
  for (const Ref<ZTL_AI>& racer : Scenes::FindAll<ZTL_AI>())
    racer->AI()->Character()->EventRevive().Add(racer.Get(), [&, racer] {
      const Vec3 place = racer->AI()->Character()->GetTransform().Position();
      // Whoever comes back more than 12 metres from the player hasn't come to the start and isn't
      // counted.
      if (glm::distance(place, Road::RunnersPlace()) > 12) return;
      const Vec3 shown = Camera::Main()->WorldToViewport(place + Character::kChest);
      ++came;
      // Seen means in front of the camera and within the frame, where x and y run from 0 to 1. A
      // chest at x = 1.2 is off to the side and adds nothing.
      seen += shown.z > 0 && shown.x > 0 && shown.x < 1 && shown.y > 0 && shown.y < 1;
    });
  game.Seconds(40);
  // With too few arrivals the next check would say little.
  EXPECT_GT(came, 5);
  EXPECT_LE(seen, 1) << "of " << came;
}

TEST(RacersTest, ReachTheLastStageOfEveryWorldWithAStepBonus) {
  for (const char* scene : {"World1", "World2", "World3"}) {
    Road game(std::string("scenes/") + scene + ".scene.json");
    // 15 metres short of the stage's own position is near enough.
    const float end = game.Find("Stages/Stage 5")->GetTransform().Position().z - 15;
    // Both stay true once set, so the bonus and the arrival may belong to different racers and
    // different moments. The message at the end tells which of the two was missing.
    bool hasBonus = false, isThere = false;
    EXPECT_TRUE(game.Until(
        [&] {
          for (const Ref<ZTL_Character>& racer : Scenes::FindAll<ZTL_Character>()) {
            if (racer->IsPlayer()) continue;
            hasBonus |= racer->StepBonus() != nullptr;
            isThere |= racer->GetTransform().Position().z > end;
          }
          return hasBonus && isThere;
        },
        60))
        << scene << (hasBonus ? "" : ": no bonus") << (isThere ? "" : ": all are stuck");
  }
}

TEST(RacersTest, TheFastestLandOnTheNextIsland) {
  Road game("scenes/World3.scene.json");
  game.Seconds(5);
  int falls = 0;
  for (const Ref<ZTL_AI>& racer : Scenes::FindAll<ZTL_AI>())
    racer->AI()->Character()->EventDead().Add(racer.Get(), [&falls, racer] {
      // Only deaths below the course count as falls, so a racer killed on the ground doesn't spoil
      // the result. Up to three falls in 30 s are accepted.
      falls += racer->AI()->Character()->GetTransform().Position().y < -3;
    });
  game.Seconds(30);
  EXPECT_LT(falls, 4);
}

TEST(RacersTest, DecorativeRunnersLeaveASlotFree) {
  Road game("scenes/World1.scene.json");
  game.Seconds(2);
  // First makes sure that runners are there at all; a free slot on an empty treadmill would prove
  // nothing.
  EXPECT_GE(Scenes::FindAll<ZTL_Character_Treadmill>().size(), 2u);
  for (const char* name : {"Gym/Free run", "Gym/Double run"})
    EXPECT_TRUE(game.Get<ZTL_Treadmill>(name)->IsAnySlotAvailable()) << name;
  Road::Runner()->Teleport({-10, 0.3f, 21.5f}, LookRotation({-1, 0, 0}));
  game.Seconds(1);
  game.Keep("treadmill_runners");
}

}  // namespace
}  // namespace Game
