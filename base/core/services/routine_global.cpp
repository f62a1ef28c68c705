/*
 * Runs waits and routines on the RoutineGlobal instance. The static functions look the instance up
 * and do nothing without it; the member coroutines wait and then call back.
 */
#include "base/core/services/routine_global.h"

#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(RoutineGlobal, "Parlex.RoutineGlobal", MonoBase);

void RoutineGlobal::RunAfter(Wait wait, std::function<void()> action) {
  Ref<RoutineGlobal> runner = SafeInstance();
  // An empty action has to be turned away here, because CallAfter calls it unchecked.
  if (action && runner) runner->CallAfter(std::move(wait), std::move(action));
}

Task<> RoutineGlobal::Run(Task<> routine, std::function<void()> onComplete) {
  Ref<RoutineGlobal> runner = SafeInstance();
  // A routine that is already done still passes, so its onComplete is called.
  if (!runner || (!routine.IsRunning() && !routine.IsDone())) return {};
  return runner->CallAtEnd(std::move(routine), std::move(onComplete));
}

Task<> RoutineGlobal::CallAfter(Wait wait, std::function<void()> action) {
  co_await std::move(wait);
  action();
}

Task<> RoutineGlobal::CallAtEnd(Task<> routine, std::function<void()> onComplete) {
  co_await std::move(routine);
  if (onComplete) onComplete();
}

}  // namespace Parlex
