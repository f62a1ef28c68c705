/*
 * Lets code without a component wait for something and then act. The Wait functions of
 * RoutineUtility pair an engine wait with an action and pass both to RunAfter, which gives back no
 * handle; only a task begun with Start or Run can be stopped later.
 */
#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/core/random.h"
#include "engine/core/task.h"

namespace Parlex {

// Runs tasks for code that has no component of its own.
class RoutineGlobal final : public MonoSingleton<RoutineGlobal> {
 public:
  // Tasks end with their component, so the runner must outlive a scene change for its waits to go
  // on.
  bool PersistAcrossScenes() const override { return true; }

  static void RunAfter(Wait wait, std::function<void()> action);
  // Without a routine the handle is none.
  static Task<> Run(Task<> routine, std::function<void()> onComplete = {});
  // A handle from Run is the outer CallAtEnd task, so stopping it also keeps onComplete from being
  // called.
  static void Stop(Task<> handle) { handle.Stop(); }

 private:
  Task<> CallAfter(Wait wait, std::function<void()> action);
  Task<> CallAtEnd(Task<> routine, std::function<void()> onComplete);
};

// Short forms for RoutineGlobal.
class RoutineUtility {
 public:
  using Action = std::function<void()>;

  static Task<> Start(Task<> routine) { return RoutineGlobal::Run(std::move(routine)); }
  static void Stop(Task<> handle) { RoutineGlobal::Stop(std::move(handle)); }
  static void WaitEndOfFrame(Action action) {
    RoutineGlobal::RunAfter(::WaitFrameEnd(), std::move(action));
  }
  static void WaitPhysicsStep(Action action) {
    // The leading :: reaches the engine's function; without it the name would find this member,
    // which wants an action.
    RoutineGlobal::RunAfter(::WaitPhysicsStep(), std::move(action));
  }
  static void WaitSeconds(float seconds, Action action) {
    RoutineGlobal::RunAfter(::WaitSeconds(static_cast<double>(seconds)), std::move(action));
  }
  static void WaitSecondsUnscaled(float seconds, Action action) {
    RoutineGlobal::RunAfter(::WaitSeconds(static_cast<double>(seconds), TaskClock::Unscaled),
                            std::move(action));
  }
  static void WaitSecondsRandom(float min, float max, Action action) {
    // The delay is drawn once, at the call, and then runs on the same clock as WaitSeconds.
    WaitSeconds(Random::Global().Range(min, max), std::move(action));
  }
  static void WaitUntil(std::function<bool()> condition, Action action) {
    RoutineGlobal::RunAfter(::WaitUntil(condition), std::move(action));
  }
};

}  // namespace Parlex
