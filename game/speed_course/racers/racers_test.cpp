#include <chrono>
#include <iostream>

#include "game/character/character_static.h"
#include "game/combat/npc/ai.h"
#include "game/combat/npc/ai_follow_waypoint.h"
#include "game/combat/npc/ai_waypoint.h"
#include "game/speed_course/racers/zoomtile_ai.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(RacersTest, Look) {
  Road game("scenes/World1.scene.json");
  game.ExpectError("there is no ViewContainer");
  game.Seconds(1);
  int revived = 0, dead = 0;
  auto racers = Scenes::FindAll<ZTL_AI>();
  std::cout << racers.size() << " racers\n";
  std::map<uint32_t, std::pair<int, int>> stations;
  for (auto& racer : racers) {
    racer->AI()->Character()->EventRevive().Add(racer.Get(), [&] { ++revived; });
    racer->AI()->Character()->EventDead().Add(racer.Get(), [&, racer] {
      ++dead;
      auto p = racer->AI()->Character()->GetTransform().Position();
      std::cout << "dead at " << p.x << " " << p.y << " " << p.z << "\n";
    });
  }
  auto start = std::chrono::steady_clock::now();
  int training = 0, withBonus = 0;
  for (int second = 0; second < 60; ++second) {
    if (second == 1) game.Keep("racers_start");
    if (second == 5) game.Keep("racers_5");
    if (second == 9) game.Keep("racers_9");
    game.Seconds(1);
    for (auto& racer : racers) {
      auto own = racer->AI()->Character()->GetCached<ZTL_Character>();
      training += own->CurrentState() == ZTL_Character_State::AutoTraining;
      withBonus += static_cast<bool>(own->StepBonus());
      if (second < 12 || second == 59) {
        auto p = racer->AI()->Character()->GetTransform().Position();
        auto w = racer->AI()->FollowWaypoint()->Waypoint();
        std::cout << "(" << int(p.x) << "," << int(p.z) << " " << (w ? w->Owner().Name() : "-") << " "
                  << own->Level().Value() << ") ";
      }
    }
    if (second < 12) std::cout << "\n";
  }
  std::cout << "\nrevived " << revived << " dead " << dead << " training " << training << " bonus " << withBonus
            << " real " << std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() << "\n";
}

}  // namespace
}  // namespace Game
