/*
 * Moves actions to the main thread through a queue. Enqueue posts a step that hooks RunNext to the
 * hub's update once and then queues the action; RunNext takes one from the front at each update.
 */
#include "base/core/services/main_thread_dispatcher.h"

#include <queue>

#include "base/core/components/mono_callback.h"
#include "engine/core/log.h"
#include "engine/core/task.h"

namespace Parlex {
namespace {

// Only used by the main thread.
struct Waiting {
  std::queue<std::function<void()>> actions;
  bool isHooked = false;
};
RunStatic<Waiting> s_dispatcher;

void RunNext() {
  if (s_dispatcher->actions.empty()) return;
  std::function<void()> action = std::move(s_dispatcher->actions.front());
  // Removed before it runs, so an action that throws is not tried again.
  s_dispatcher->actions.pop();
  // An empty action still uses up its turn.
  if (!action) return;
  try {
    action();
  } catch (const std::exception& error) {
    Log::Error(std::string("MainThreadDispatcher: ") + error.what());
  }
}

}  // namespace

void MainThreadDispatcher::Enqueue(std::function<void()> action) {
  MainThread::Post([action = std::move(action)] {
    // Without a hub the action is queued all the same, and a later Enqueue tries to hook again.
    if (Ref<MonoCallback> hub = MonoCallback::SafeInstance(); hub && !s_dispatcher->isHooked) {
      hub->EventUpdate.Add(&RunNext);
      s_dispatcher->isHooked = true;
    }
    s_dispatcher->actions.push(action);
  });
}

}  // namespace Parlex
