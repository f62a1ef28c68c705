// Measures how long a player waits: from the start of the program to home, and from the pick at
// home to the first step on the keys. Plays off the screen in real time, twice: without anything
// that an earlier start has left behind, such as shaders that the driver keeps compiled, and with
// it. Then it goes from home into every game and back, and reports what is in memory at home each
// time.
//
// 2026-12-24, eight idle cores, Mesa's software renderer; the splash takes 2.1 s of the way home:
//   caches home after s  first step after s
//   cold           4.27                1.96
//   warm           3.34                1.48
// Memory at home grows by the templates of each game that is met for the first time, from 11,500
// objects and 240 MB after the first to 17,700 and 280 MB after the last one, and stays there: the
// fifth round ends where the second did.
#include <malloc.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/core/clock.h"
#include "engine/input/input_script.h"
#include "engine/render/window.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scenes.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/shell/loading/loading_screen.h"

namespace Game {
namespace {

constexpr double kFrame = 1.0 / 60;

bool IsIn(std::string_view scene) { return Scenes::Active() && Scenes::Active()->Name() == scene; }

// Plays frames at a player's pace until the condition holds.
template <class Condition>
void PlayUntil(Condition isSo) {
  Stopwatch watch;
  double passed = kFrame;
  while (!isSo()) {
    const Ref<Scene> scene = Scenes::Active();
    watch.Restart();
    FrameLoop::RunFrame(passed);
    if (Scenes::Active() != scene) watch.Restart();  // leaves out a switch's time, like the game
    std::this_thread::sleep_for(std::chrono::duration<double>(kFrame - watch.Seconds()));
    passed = watch.Seconds();
  }
}

bool Start(const std::string& folder) {
  StartOptions options;
  options.contentFolder = KEYFIELD_SOURCE "/content";
  options.dataFolder = folder;
  options.seed = 1;
  options.screen = ScreenMode::OffScreen;
  return Application::Start(options);
}

void Wait(const char* caches, const std::string& folder) {
  Stopwatch watch;
  if (!Start(folder)) return;
  PlayUntil([] { return IsIn("Home"); });
  const double toHome = watch.Seconds();
  PlayUntil([&] { return watch.Seconds() > toHome + 1; });

  watch.Restart();
  const RectTransform& card =
      *Scenes::FindObject("Interface/Menu/List/Content/First card")->GetRect();
  InputScript::Click(Vec2(card.PointToWorld(Vec3(card.LocalRect().Center(), 0))));
  InputScript::Press(KeyCode::W);
  PlayUntil([] { return IsIn("World1") && GameStatic::Player(); });
  const Transform& runner = GameStatic::Player()->Character()->GetTransform();
  const Vec3 start = runner.Position();
  PlayUntil([&] { return !LoadingScreen::IsBusy() && runner.Position().z > start.z + 0.1f; });
  std::printf("%-6s %12.2f %19.2f\n", caches, toHome, watch.Seconds());
  Application::Stop();
}

int ResidentMegabytes() {
  int64_t all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return static_cast<int>(resident * sysconf(_SC_PAGESIZE) >> 20);
}

void Go(const std::string& scene) {
  LoadingScreen::Load(scene);
  Window::SetDraws(false);
  while (!IsIn(scene) || LoadingScreen::IsBusy()) FrameLoop::RunFrame(kFrame);
  Window::SetDraws(true);
  for (int i = 0; i < 10; ++i) FrameLoop::RunFrame(kFrame);
}

void GoRound(const std::string& folder) {
  Clock::Current().handTurnedRealTime = 0;
  if (!Start(folder)) return;
  while (!IsIn("Home")) FrameLoop::RunFrame(kFrame);
  std::printf("\n%-16s %11s %8s %8s %15s %10s\n", "home after", "resident MB", "heap MB", "objects",
              "device objects", "device MB");
  for (int round = 0; round < 2; ++round)
    for (const char* scene : {"World1", "Paint", "SnakeTower", "CamoTower", "MonsterTower",
                              "ObstacleCourse", "KeyKing"}) {
      Go(scene);
      Go("Home");
      const DrawStatistics& drawn = DrawStatistics::Last();
      std::printf("%-16s %11d %8zu %8d %15d %10ld\n", scene, ResidentMegabytes(),
                  mallinfo2().uordblks >> 20, Object::LiveCount(), drawn.gpuObjects,
                  drawn.gpuBytes >> 20);
    }
  Application::Stop();
}

// Runs the work in a process of its own.
template <class Work>
void InChild(Work work) {
  const pid_t child = fork();
  if (child == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    work();
    _exit(0);
  }
  waitpid(child, nullptr, 0);
}

int Run() {
  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  std::string folder = std::filesystem::temp_directory_path().string() + "/keyfield-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  setenv("XDG_CACHE_HOME", folder.c_str(), 1);
  std::printf("%-6s %12s %19s\n", "caches", "home after s", "first step after s");
  for (const char* caches : {"cold", "warm"}) InChild([&] { Wait(caches, folder); });
  InChild([&] { GoRound(folder); });
  std::filesystem::remove_all(folder);
  return 0;
}

}  // namespace
}  // namespace Game

int main() { return Game::Run(); }
