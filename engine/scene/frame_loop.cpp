/*
 * Runs a frame as a fixed sequence of slots, component ticks and task resumptions. RunFrame first
 * advances the clock, then handles input, catches up on physics steps, and goes on through updates
 * to drawing, destruction and saving. Modules put their work into slots with Add, and each part
 * passes through Timed, which measures it on demand. A paused application leaves RunFrame early,
 * and a suspended game takes a shorter path that serves the overlay.
 */
#include "engine/scene/frame_loop.h"

#include <algorithm>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/commit.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/task.h"
#include "engine/scene/application.h"
#include "engine/scene/scenes.h"
#include "engine/scene/world.h"

namespace {

// Sums of fractions can end up a hair below a step's due time; this margin lets the step run now
// instead of a frame later.
constexpr double kTolerance = 1e-6;

struct Work {
  int order;
  std::function<void()> run;
};
struct Loop {
  std::vector<Work> slots[static_cast<int>(FrameSlot::Count)];
  bool suspended = false;
  Ref<SceneObject> overlay;
  Event<> resumed;
  std::vector<FrameLoop::PartTime> parts;
  // Far enough in the past that nothing is measured from frame 0 on until somebody asks.
  int64_t lastQuestion = -1000;  // the frame in which somebody asked for them
  bool isTimed = false;          // this whole frame
};
RunStatic<Loop> s_loop;

constexpr int kWatchedFrames = 60;

// A part may run several times a frame, as those of physics steps do.
template <class Call>
void Timed(std::string_view name, Call&& call) {
  if (!s_loop->isTimed) return call();
  const Stopwatch watch;
  call();
  auto& parts = s_loop->parts;
  auto part = std::ranges::find(parts, name, &FrameLoop::PartTime::name);
  // A new part goes to the end, so the list follows the order in which parts first ran. The name
  // is only a view, so its text must outlive the list.
  if (part == parts.end()) part = parts.insert(part, {name, 0});
  // Together with the fading this settles at the real cost: a steady 6 ms adds 0.1 a frame, and at
  // 6 the fading takes away the same 0.1.
  part->milliseconds += static_cast<float>(watch.Milliseconds()) / kWatchedFrames;
}

// Lets the older frames fade out of the smoothed times.
void FadePartTimes() {
  // Decided once per frame, so that no frame is measured in part. A question in frame 100 keeps
  // the timing on up to frame 159.
  s_loop->isTimed = Clock::Frame() - s_loop->lastQuestion < kWatchedFrames;
  if (!s_loop->isTimed) return s_loop->parts.clear();
  for (FrameLoop::PartTime& part : s_loop->parts) part.milliseconds *= 1 - 1.0f / kWatchedFrames;
}

// Each piece of work has its own try block, so one that fails does not keep the rest of the slot
// from running. Work must not add to the slot it runs in, since the insertion could move the
// vector under this loop.
void RunWork(FrameSlot slot) {
  for (Work& work : s_loop->slots[static_cast<int>(slot)]) {
    try {
      work.run();
    } catch (const std::exception& error) {
      Log::Error(std::string("a part of the frame failed: ") + error.what());
    }
  }
}

void Run(FrameSlot slot) {
  Timed(EnumText(slot), [slot] { RunWork(slot); });
}

void RunStarts() { Timed("OnStart", &World::RunStarts); }
void RunTicks(World::Tick tick, std::string_view name) {
  Timed(name, [tick] { World::RunTicks(tick); });
}
void ResumeTasks(TaskPoint point) {
  Timed("Tasks", [point] { TaskSchedule::Resume(point); });
}

void RunStep(Clock::State& clock) {
  // The step's time moves on first, so everything in the step already sees the time at its end.
  clock.stepTime += static_cast<double>(clock.stepLength);
  clock.inStep = true;
  Run(FrameSlot::StepBegin);
  RunTicks(World::FixedUpdate, "OnFixedUpdate");
  Run(FrameSlot::StepTweens);
  Run(FrameSlot::Movers);
  Run(FrameSlot::Motors);
  Run(FrameSlot::Bodies);
  Run(FrameSlot::Contacts);
  ResumeTasks(TaskPoint::PhysicsStep);
  clock.inStep = false;
}

// Ends every frame.
void ShowAndTidy() {
  Run(FrameSlot::BeforeCanvases);
  Run(FrameSlot::Layout);
  Run(FrameSlot::Draw);
  Run(FrameSlot::AfterDraw);
  Timed("Destruction", &World::RunDestructions);
  Timed("Saves", &Commit::EndFrame);
}

// Physics steps, scene switches, tweens and game-time tasks are left out. The ticks still run,
// because World was told to limit itself to the overlay's tree.
void RunSuspendedFrame() {
  TaskSchedule::BeginUpdates();
  TaskSchedule::ResumeRealTime();
  RunStarts();
  RunTicks(World::Update, "OnUpdate");
  RunTicks(World::LateUpdate, "OnLateUpdate");
  ShowAndTidy();
}

}  // namespace

void FrameLoop::Add(FrameSlot slot, std::function<void()> work, int order) {
  auto& slots = s_loop->slots[static_cast<int>(slot)];
  // The upper bound lies behind all equal orders: with 0, 0, 5 present, another 0 goes to index 2.
  auto place = std::ranges::upper_bound(slots, order, {}, &Work::order);
  slots.insert(place, {order, std::move(work)});
}

void FrameLoop::RunFrame(double seconds) {
  Clock::State& clock = Clock::Current();
  // A negative value means that real time is not turned by hand. This comes before the pause
  // check, so such a clock also moves on while paused.
  if (clock.handTurnedRealTime >= 0) clock.handTurnedRealTime += seconds;
  if (Application::IsPaused()) {
    Run(FrameSlot::Input);
    return MainThread::RunPosted();  // what arrives meanwhile does not pile up
  }
  ++clock.frame;
  FadePartTimes();
  // Read once, so the clock and the path of this frame agree even if a hook suspends the game
  // midway.
  bool suspended = s_loop->suspended;
  clock.unscaledDelta = suspended ? 0 : static_cast<float>(seconds);
  // The cap applies before the scale: 0.5 s with a longest frame of 0.1 and a scale of 2 gives 0.2
  // s of game time, while unscaled time gets the full 0.5.
  double gameDelta = std::min(seconds, static_cast<double>(clock.longestFrame)) *
                     static_cast<double>(clock.timeScale);
  if (suspended) gameDelta = 0;
  clock.delta = static_cast<float>(gameDelta);
  clock.time += gameDelta;
  if (!suspended) clock.unscaledTime += seconds;

  Run(FrameSlot::Input);
  MainThread::RunPosted();
  Run(FrameSlot::PointerEvents);
  RunTicks(World::Input, "OnInput");
  if (suspended) return RunSuspendedFrame();

  // With steps of 0.02, a step time of 1.00 and a game time of 1.05, two steps run, up to 1.04;
  // the remaining 0.01 counts towards the next frame.
  while (clock.stepTime + static_cast<double>(clock.stepLength) <= clock.time + kTolerance)
    RunStep(clock);
  // A game that was suspended in this frame stays in the same scene.
  if (!s_loop->suspended) Scenes::SwitchIfReady();
  // Comes after the scene switch, so that components of a new scene have their OnStart before
  // their first OnUpdate.
  RunStarts();
  Run(FrameSlot::Poses);
  Run(FrameSlot::Navigation);
  ResumeTasks(TaskPoint::BeforeUpdate);

  TaskSchedule::BeginUpdates();
  RunTicks(World::Update, "OnUpdate");
  Run(FrameSlot::ColliderPointer);
  Run(FrameSlot::HttpAnswers);
  ResumeTasks(TaskPoint::Update);
  Run(FrameSlot::Tweens);
  Run(FrameSlot::Animators);

  RunTicks(World::LateUpdate, "OnLateUpdate");
  Run(FrameSlot::LateTweens);
  ResumeTasks(TaskPoint::LateUpdate);
  Run(FrameSlot::CameraRig);
  ResumeTasks(TaskPoint::FrameEnd);

  Run(FrameSlot::Effects);
  ShowAndTidy();
}

void FrameLoop::Suspend(const Ref<SceneObject>& overlay) {
  s_loop->suspended = true;
  s_loop->overlay = overlay;
  World::SetOnly(overlay);
}

void FrameLoop::Resume() {
  s_loop->suspended = false;
  s_loop->overlay = nullptr;
  World::SetOnly(nullptr);
  // Raised last, so listeners find the game no longer suspended and the whole world ticking again.
  World::Raise(s_loop->resumed);
}
Event<>& FrameLoop::Resumed() { return s_loop->resumed; }

std::span<const FrameLoop::PartTime> FrameLoop::PartTimes() {
  s_loop->lastQuestion = Clock::Frame();
  // The span points into the live list, which later frames may grow or clear, so it must not be
  // kept. The first question finds the list empty, as measuring starts with the next frame.
  return s_loop->parts;
}

bool FrameLoop::IsSuspended() { return s_loop->suspended; }
const Ref<SceneObject>& FrameLoop::Overlay() { return s_loop->overlay; }
