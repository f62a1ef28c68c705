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

constexpr double kTolerance = 1e-6;

struct Work {
  int order;
  std::function<void()> run;
};
struct Loop {
  std::vector<Work> slots[static_cast<int>(FrameSlot::Count)];
  bool suspended = false;
  Ref<SceneObject> overlay;
};
RunStatic<Loop> s_loop;

void Run(FrameSlot slot) {
  for (Work& work : s_loop->slots[static_cast<int>(slot)]) {
    try {
      work.run();
    } catch (const std::exception& error) {
      Log::Error(std::string("a part of the frame failed: ") + error.what());
    }
  }
}

void RunStep(Clock::State& clock) {
  clock.stepTime += static_cast<double>(clock.stepLength);
  clock.inStep = true;
  Run(FrameSlot::StepBegin);
  World::RunTicks(World::FixedUpdate);
  Run(FrameSlot::StepTweens);
  Run(FrameSlot::Movers);
  Run(FrameSlot::Motors);
  Run(FrameSlot::Bodies);
  Run(FrameSlot::Contacts);
  TaskSchedule::Resume(TaskPoint::PhysicsStep);
  clock.inStep = false;
}

void RunSuspendedFrame() {
  TaskSchedule::BeginUpdates();
  TaskSchedule::ResumeRealTime();
  World::RunStarts();
  World::RunTicks(World::Update);
  World::RunTicks(World::LateUpdate);
  Run(FrameSlot::BeforeCanvases);
  Run(FrameSlot::Layout);
  Run(FrameSlot::Draw);
  Run(FrameSlot::AfterDraw);
  World::RunDestructions();
  Commit::EndFrame();
}

}  // namespace

void FrameLoop::Add(FrameSlot slot, std::function<void()> work, int order) {
  auto& slots = s_loop->slots[static_cast<int>(slot)];
  auto place = std::ranges::upper_bound(slots, order, {}, &Work::order);
  slots.insert(place, {order, std::move(work)});
}

void FrameLoop::RunFrame(double seconds) {
  Clock::State& clock = Clock::Current();
  if (clock.handTurnedRealTime >= 0) clock.handTurnedRealTime += seconds;
  if (Application::IsPaused()) return Run(FrameSlot::Input);
  ++clock.frame;
  bool suspended = s_loop->suspended;
  clock.unscaledDelta = suspended ? 0 : static_cast<float>(seconds);
  double gameDelta =
      std::min(seconds, static_cast<double>(clock.longestFrame)) * static_cast<double>(clock.timeScale);
  if (suspended) gameDelta = 0;
  clock.delta = static_cast<float>(gameDelta);
  clock.time += gameDelta;
  if (!suspended) clock.unscaledTime += seconds;

  Run(FrameSlot::Input);
  MainThread::RunPosted();
  Run(FrameSlot::PointerEvents);
  if (suspended) return RunSuspendedFrame();

  while (clock.stepTime + static_cast<double>(clock.stepLength) <= clock.time + kTolerance)
    RunStep(clock);
  Scenes::SwitchIfReady();
  World::RunStarts();
  Run(FrameSlot::Navigation);
  TaskSchedule::Resume(TaskPoint::BeforeUpdate);

  TaskSchedule::BeginUpdates();
  World::RunTicks(World::Update);
  Run(FrameSlot::ColliderPointer);
  TaskSchedule::Resume(TaskPoint::Update);
  Run(FrameSlot::Tweens);
  Run(FrameSlot::Animators);

  World::RunTicks(World::LateUpdate);
  Run(FrameSlot::LateTweens);
  TaskSchedule::Resume(TaskPoint::LateUpdate);
  Run(FrameSlot::CameraRig);
  TaskSchedule::Resume(TaskPoint::FrameEnd);

  Run(FrameSlot::Effects);
  Run(FrameSlot::BeforeCanvases);
  Run(FrameSlot::Layout);
  Run(FrameSlot::Draw);
  Run(FrameSlot::AfterDraw);
  World::RunDestructions();
  Commit::EndFrame();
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
}

bool FrameLoop::IsSuspended() { return s_loop->suspended; }
const Ref<SceneObject>& FrameLoop::Overlay() { return s_loop->overlay; }
