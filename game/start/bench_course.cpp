// Measures a frame of the speed course: World1 with its racers (or the scene that is named as an
// argument), drawn off the screen while the player runs, once for each quality level. The game's
// thread and Mesa's workers are counted in processor time, so that other programs disturb them
// little. With a number behind the scene Paint, all its fields are open, carry that many keycaps,
// and the player looks at them from the shops:
//   build/release/benchmarks/bench_course Paint 2304
//
// 2026-12-23, eight idle cores, Mesa's software renderer. Times per frame at 1280 x 720; before
// edges were smoothed afterwards and far things got simpler, Balanced took the game's thread 37 ms
// or more, the workers 455 ms, and 1,850,000 vertices.
//   quality    frame ms  game ms  workers   vertices  calls
//   Balanced       29.6     20.6    140.3     612717    126
//   Low            17.1     14.3     72.0     417348     92
//   Medium         17.8     18.1     89.0     479145    112
//   High           31.9     17.5    147.3     437385    104
// Balanced in other scenes: World2 30.9, World3 29.9, CamoTower 27.8, KeyKing 24.5, Paint 24.6 ms.
// Paint with 2304 keycaps, 2026-12-24 on a busy machine: 38.3 ms of the game's thread and 789,978
// vertices; with every keycap in full 171.1 ms and 5,137,287 vertices.
// An undrawn frame of ObstacleCourse with its physics step, 2026-12-30 on a busy machine: 0.26 ms;
// while turning things got a new collision shape in each step 0.32 ms.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <vector>

#include "engine/core/clock.h"
#include "engine/input/input_script.h"
#include "engine/render/pipeline_settings.h"
#include "engine/render/window.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scenes.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/field/paint_field.h"
#include "game/paint/keycap/keycap_item.h"
#include "game/shell/loading/loading_screen.h"

namespace Game {
namespace {

constexpr int kFrames = 100;
constexpr double kFrame = 1.0 / 60;

double ProcessorMilliseconds(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

double Median(std::vector<double> values) {
  std::ranges::nth_element(values, values.begin() + std::ssize(values) / 2);
  return values[values.size() / 2];
}

void Measure(int level) {
  Quality::SetLevel(level);
  FrameLoop::RunFrame(kFrame);
  std::vector<double> frames, vertices, calls;
  double thread = ProcessorMilliseconds(CLOCK_THREAD_CPUTIME_ID);
  double process = ProcessorMilliseconds(CLOCK_PROCESS_CPUTIME_ID);
  for (int i = 0; i < kFrames; ++i) {
    if (Application::IsQuitting()) return;
    Stopwatch watch;
    FrameLoop::RunFrame(kFrame);
    frames.push_back(watch.Milliseconds());
    const DrawStatistics& last = DrawStatistics::Last();
    vertices.push_back(static_cast<double>(last.vertices));
    calls.push_back(last.drawCalls + last.shadowCalls + last.canvasCalls);
  }
  thread = ProcessorMilliseconds(CLOCK_THREAD_CPUTIME_ID) - thread;
  process = ProcessorMilliseconds(CLOCK_PROCESS_CPUTIME_ID) - process;
  std::printf("%-10s %8.1f %8.1f %8.1f %10.0f %6.0f\n", Quality::LevelName(level).c_str(),
              Median(frames), thread / kFrames, (process - thread) / kFrames, Median(vertices),
              Median(calls));
}

void MeasureStep() {
  constexpr int kSteps = 1000;
  const double before = ProcessorMilliseconds(CLOCK_THREAD_CPUTIME_ID);
  for (int i = 0; i < kSteps; ++i) FrameLoop::RunFrame(Clock::StepLength());
  const double passed = ProcessorMilliseconds(CLOCK_THREAD_CPUTIME_ID) - before;
  std::printf("a physics step and the rest of an undrawn frame: %.3f ms\n", passed / kSteps);
}

void ShowKeycaps(int count) {
  for (const Ref<PKB_Field>& field : PKB_Field::All()) field->Unlock();
  double all = 0;
  for (const auto& kind : Factory_PaintKeyboard::Items()) all += kind->Weight();
  for (const auto& kind : Factory_PaintKeyboard::Items()) {
    const double share = kind->Weight() / all;  // as often as the lever gives them
    Data_PaintKeyboard::AddItemCount(kind->Key(), ToInt(std::ceil(share * count)));
  }
  PKB_Field::ApplyAll();
}

void MeasureAll(int keycaps) {
  if (keycaps > 0) ShowKeycaps(keycaps);
  for (int i = 0; i < 120; ++i) FrameLoop::RunFrame(kFrame);  // fields are built, racers are there
  MeasureStep();
  Window::SetDraws(true);
  if (keycaps == 0) InputScript::Press(KeyCode::W);
  std::printf("%-10s %8s %8s %8s %10s %6s\n", "quality", "frame ms", "game ms", "workers",
              "vertices", "calls");
  int first = Quality::Level();
  Measure(first);
  for (int level = 0; level < Quality::LevelCount(); ++level)
    if (level != first) Measure(level);
}

int Run(const std::string& scene, int keycaps) {
  std::string folder = std::filesystem::temp_directory_path().string() + "/keyfield-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  StartOptions options;
  options.contentFolder = KEYFIELD_SOURCE "/content";
  options.dataFolder = folder;
  options.scene = scene;
  options.seed = 1;
  options.screen = ScreenMode::OffScreen;
  Clock::Current().handTurnedRealTime = 0;
  if (!Application::Start(options)) return 1;
  Window::SetDraws(false);
  while (!Application::IsQuitting() && (Scenes::IsLoading() || LoadingScreen::IsBusy()))
    FrameLoop::RunFrame(kFrame);
  const bool isThere = static_cast<bool>(Scenes::Active());  // if not, the log has said why
  if (isThere) MeasureAll(keycaps);
  Application::Stop();
  std::filesystem::remove_all(folder);
  return isThere ? 0 : 1;
}

}  // namespace
}  // namespace Game

int main(int count, char** arguments) {
  return Game::Run(count > 1 ? arguments[1] : "World1", count > 2 ? std::atoi(arguments[2]) : 0);
}
