#pragma once

#include "game/character/checkpoint/tower_manager.h"
#include "game/shell/loading/scene_loader_plus.h"
#include "game/testing/climb.h"
#include "game/testing/colour_wall.h"
#include "game/testing/obby_run.h"
#include "game/testing/person.h"

namespace Game {

// Climbs each tower among its bots and runs the obstacle course. Reports how long that takes and
// how often the player dies.
class Climber : public Person {
 public:
  using Person::Person;

  void Play(double minutes) {
    game.GoHome();
    for (const char* tower : {"CamoTower", "MonsterTower", "SnakeTower"})
      Climb(tower, diary.Minute() + minutes / 3);
    RunTheObstacleCourse();
    diary.Print();
  }

 private:
  void PrintRow() override {}

  void Enter(const std::string& scene) {
    SceneLoaderPlus::Load(scene);
    game.Reaches([&] { return game.IsIn(scene) && !SceneLoaderPlus::IsBusy(); });
  }

  void Climb(const std::string& tower, double end) {
    Enter(tower);
    Wait(9);  // the camera's flight
    Road::Runner()->EventDead().Add(Road::Runner().Get(),
                                    [&] { diary.Count("deaths in " + tower); });
    const double start = diary.Minute();
    WayUp way(WayUp::OfBots());
    size_t reached = 0;
    double sinceReached = 0;
    bool isClimbing = true;
    while (isClimbing && diary.Minute() < end) {
      if (Answer()) {
        way.FindNext();
        continue;
      }
      if (!Road::Runner()->IsDead()) isClimbing = way.Step();
      TakeColour(way);
      Frame();
      sinceReached = std::exchange(reached, way.Next()) == way.Next() ? sinceReached + kFrame : 0;
      if (sinceReached < kLost) continue;
      sinceReached = 0;
      diary.Count("lost in " + tower);
      Road::Runner()->Revive(
          Ref<Transform>(&Tower_Manager::GetPlayerCheckpoint(GetMode::Clamp)->Place()));
      way.FindNext();
    }
    Road::Steer({}, false);
    std::printf("%s: %s after %.1f minutes\n", tower.c_str(), isClimbing ? "given up" : "climbed",
                diary.Minute() - start);
  }

  void RunTheObstacleCourse() {
    Enter("ObstacleCourse");
    game.Until([] { return Obby::Player_Obby::Instance()->Control()->IsEnabled(); }, 10);
    const double start = Clock::Time();
    Obby::ObbyRun run(game);
    int stage = 0;
    while (stage < 9) {
      if (run.Stage(stage)) {
        ++stage;
        continue;
      }
      run.LetGo();           // no thumb stays on the stick through an ad
      if (!Answer()) break;  // nothing was in the way
    }
    run.LetGo();
    std::printf("ObstacleCourse: %d of 9 stages in %.1f minutes, %d deaths\n", stage,
                (Clock::Time() - start) / 60, run.Deaths());
  }

  // Takes the colour of a wall in the camouflage tower, before the plates that need it.
  void TakeColour(const WayUp& way) {
    const AI_Waypoint& next = *WayUp::WaypointsOfBots()[way.Next()];
    const Ref<Character_Morph> morph = Road::Runner()->Get<Character_Morph>();
    if (!morph || next.Type() != AI_Waypoint_Type::Morph || morph->Color() == next.RequireColor() ||
        glm::distance(next.GetTransform().Position(), Road::RunnersPlace()) > 1.5f)
      return;
    const std::string name = next.Owner().Name();  // "Gate 3"
    Game::TakeColour(game, name.back() - '0');
  }

  static constexpr double kLost = 15;  // seconds without progress
};

}  // namespace Game
