/*
 * Completes the return of items that have release hooks, in the order they were enqueued. Enqueue
 * starts Serve unless it is already running; Serve empties the queue through FinishNext, which
 * runs an item's hooks in TaskRelease and then calls MarkAsReleased.
 */
#include "base/core/pool/pool_release_scheduler.h"

#include <deque>

#include "engine/core/log.h"

namespace Parlex {
namespace {

struct Releases {
  std::deque<Ref<PoolPrefabItem>> queue;
  Ref<PoolPrefabItem> current;  // its hooks are running
  Task<> serving;
};
RunStatic<Releases> s_scheduler;

// An exception from one hook stops neither the others nor the scheduler.
template <class Hook>
auto CallSafely(const Ref<Hook>& hook) -> decltype(hook->TaskBeforeRelease()) {
  try {
    if (hook) return hook->TaskBeforeRelease();
  } catch (const std::exception& error) {
    Log::Error(std::string("a release hook has failed: ") + error.what(),
               hook.template As<Object>().Get());
  }
  // Nothing for a plain hook, and an empty task for an asynchronous one, which TaskRelease sees as
  // not running.
  return decltype(hook->TaskBeforeRelease())();
}

Task<> FinishNext() {
  Ref<PoolPrefabItem> item = s_scheduler->queue.front();
  // Removed before the wait, so that Clear cannot return an item whose hooks are running; current
  // keeps IsEnqueued true meanwhile.
  s_scheduler->queue.pop_front();
  if (!item) co_return;
  s_scheduler->current = item;
  co_await PoolReleaseScheduler::TaskRelease(item);
  s_scheduler->current = nullptr;
  PoolPrefabGlobal::MarkAsReleased(item);
}

Task<> Serve() {
  while (!s_scheduler->queue.empty()) {
    // Waiting first keeps the hooks out of the Release call that enqueued the item.
    co_await WaitNextFrame();
    for (int i = 0; i < PoolReleaseScheduler::kItemsPerFrame && !s_scheduler->queue.empty(); ++i)
      co_await FinishNext();
  }
}

}  // namespace

void PoolReleaseScheduler::Enqueue(const Ref<PoolPrefabItem>& item) {
  if (!item || !item->Config() || PoolPrefabGlobal::IsReleased(item) || IsEnqueued(item)) return;
  s_scheduler->queue.push_back(item);
  // A running Serve tests the queue again after each item and finds the new one itself.
  if (!s_scheduler->serving.IsRunning()) s_scheduler->serving = Serve();
}

bool PoolReleaseScheduler::IsEnqueued(const Ref<PoolPrefabItem>& item) {
  return item && (s_scheduler->current == item ||
                  std::ranges::find(s_scheduler->queue, item) != s_scheduler->queue.end());
}

int PoolReleaseScheduler::PendingCount() { return static_cast<int>(s_scheduler->queue.size()); }

void PoolReleaseScheduler::Clear() {
  // The queue is emptied before the items are returned. The current item is not among them and
  // finishes its hooks.
  for (const Ref<PoolPrefabItem>& item : std::exchange(s_scheduler->queue, {}))
    PoolPrefabGlobal::MarkAsReleased(item);
}

Task<> PoolReleaseScheduler::FlushAsync(int itemsPerFrame) {
  int done = 0;
  while (!s_scheduler->queue.empty()) {
    const Ref<PoolPrefabItem> item = s_scheduler->queue.front();
    co_await FinishNext();
    // Destroyed items do not count towards the limit.
    if (!item || ++done < itemsPerFrame) continue;
    done = 0;
    co_await WaitFrameEnd();
  }
}

// Taken by value, because the coroutine needs the item after its caller's reference may have
// ended.
Task<> PoolReleaseScheduler::TaskRelease(Ref<PoolPrefabItem> item) {
  if (!item) co_return;
  std::vector<Ref<IPoolRelease>> hooks = item->GetCachedInterfaces<IPoolRelease>();
  std::vector<Ref<IPoolReleaseAync>> slowHooks = item->GetCachedInterfaces<IPoolReleaseAync>();
  int count = 0;
  for (const Ref<IPoolRelease>& hook : hooks) {
    CallSafely(hook);
    // The count runs on through both lists. With 40 plain hooks, 32 run, the frame ends, and then
    // the other 8 run.
    if (++count % kTaskPerFrame == 0) co_await WaitFrameEnd();
  }
  for (const Ref<IPoolReleaseAync>& hook : slowHooks) {
    // The hook's task is not awaited directly: when it fails, or ends with its object, this must go
    // on.
    Task<> task = CallSafely(hook);
    if (task.IsRunning()) co_await WaitUntil([&task] { return !task.IsRunning(); });
    if (++count % kTaskPerFrame == 0) co_await WaitFrameEnd();
  }
  co_await WaitNextFrame();
}

}  // namespace Parlex
