#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <vector>

#include "engine/core/cancel_token.h"
#include "engine/core/enum_names.h"
#include "engine/core/ref.h"

// The part of a running task that does not depend on its result type.
class TaskCore : public OwnedLink, public std::enable_shared_from_this<TaskCore> {
 public:
  enum class Status { Running, Done, Failed, Stopped };

  TaskCore();
  ~TaskCore() override;

  Status GetStatus() const { return _status; }
  void Run();   // from its wait to the next one
  void Stop();  // unwinds it now, or at its next wait when it is the one running
  bool MustEnd() const { return _stopRequested; }

  static int RunningCount();
  static void StopAllOf(Object& owner);

 protected:
  void OnOwnerEnded() override { Stop(); }

 private:
  template <class T>
  friend class Task;
  template <class T>
  friend class TaskResult;
  friend class TaskAwaiterBase;

  void End(Status status);

  std::coroutine_handle<> _frame;
  Status _status = Status::Running;
  bool _isRunning = false;
  bool _stopRequested = false;
  bool _failureTaken = false;
  Ref<Object> _failedFor;  // the owner, for the log
  std::exception_ptr _failure;
  std::vector<class TaskAwaiterBase*> _awaiters;
};

template <class T>
class TaskResult : public TaskCore {
 public:
  void Set(T value) { _value.emplace(std::move(value)); }
  T Take() { return std::move(*_value); }

 private:
  std::optional<T> _value;
};
template <>
class TaskResult<void> : public TaskCore {
 public:
  void Take() {}
};

class TaskAwaiterBase {
 public:
  TaskAwaiterBase(std::shared_ptr<TaskCore> task, bool endsWithIt)
      : _task(std::move(task)), _endsWithIt(endsWithIt) {}
  TaskAwaiterBase(TaskAwaiterBase&&) = default;
  ~TaskAwaiterBase();

  bool await_ready() const {
    return _task->GetStatus() == TaskCore::Status::Done ||
           _task->GetStatus() == TaskCore::Status::Failed;
  }
  void Begin(TaskCore& waiting);

 protected:
  void RethrowFailure();
  std::shared_ptr<TaskCore> _task;

 private:
  friend class TaskCore;
  bool _endsWithIt;
  TaskCore* _waiting = nullptr;
};

template <class T>
class TaskAwaiter : public TaskAwaiterBase {
 public:
  using TaskAwaiterBase::TaskAwaiterBase;
  T await_resume() {
    RethrowFailure();
    return static_cast<TaskResult<T>&>(*_task).Take();
  }
};

// Work over frames, written as a coroutine. It runs at once up to its first wait and goes on
// whether or not anybody keeps this handle. Written as a member of an Object it belongs to that
// object and ends with it: its frame is unwound, so clean-up belongs in destructors. After each
// wait the world may have changed; parameters are taken by value. The compiler destroys a closure,
// a plain struct or the result of a ?: twice if it is made inside a co_await expression. When it
// holds something with a destructor (a text, a list, a Shared), give it a name first.
//   Task<> Respawn(float seconds, CancelToken token) { co_await WaitSeconds(seconds, token); ... }
template <class T = void>
class Task {
 public:
  Task() = default;

  bool IsRunning() const { return _core && _core->GetStatus() == TaskCore::Status::Running; }
  bool IsDone() const { return _core && _core->GetStatus() == TaskCore::Status::Done; }
  bool HasFailed() const { return _core && _core->GetStatus() == TaskCore::Status::Failed; }
  void Stop() {
    if (_core) _core->Stop();
  }

  class promise_type;

 private:
  template <class U>
  friend class Task;
  explicit Task(std::shared_ptr<TaskResult<T>> core) : _core(std::move(core)) {}
  std::shared_ptr<TaskResult<T>> _core;
};

namespace task_details {

// See the note about closures at Task.
template <class T>
constexpr bool IsSafeInAwait =
    std::is_lvalue_reference_v<T> || std::is_trivially_destructible_v<std::decay_t<T>>;

template <class T>
struct Returns {
  std::shared_ptr<TaskResult<T>> core = std::make_shared<TaskResult<T>>();
  void return_value(T value) { core->Set(std::move(value)); }
};
template <>
struct Returns<void> {
  std::shared_ptr<TaskResult<void>> core = std::make_shared<TaskResult<void>>();
  void return_void() {}
};

// Lets a task end at its next wait once it has been stopped while it ran.
template <class Inner>
struct Guarded {
  Inner inner;
  TaskCore* task;
  bool await_ready() { return !task->MustEnd() && inner.await_ready(); }
  void await_suspend(std::coroutine_handle<>) {
    if (!task->MustEnd()) inner.Begin(*task);
  }
  decltype(auto) await_resume() { return inner.await_resume(); }
};

}  // namespace task_details

template <class T>
class Task<T>::promise_type : public task_details::Returns<T> {
 public:
  promise_type() = default;
  // The first parameter of a member coroutine is its object.
  template <class First, class... Rest>
  explicit promise_type(First& first, Rest&...) {
    using Self = std::remove_cvref_t<First>;
    if constexpr (std::is_base_of_v<Object, Self>) this->core->LinkTo(const_cast<Self&>(first));
  }

  Task get_return_object() {
    this->core->_frame = std::coroutine_handle<promise_type>::from_promise(*this);
    return Task(this->core);
  }
  auto initial_suspend() {
    struct Start {
      TaskCore* task;
      bool await_ready() { return false; }
      void await_suspend(std::coroutine_handle<>) { task->Run(); }
      void await_resume() {}
    };
    return Start{this->core.get()};
  }
  std::suspend_always final_suspend() noexcept { return {}; }
  void unhandled_exception() { this->core->_failure = std::current_exception(); }

  // A task awaited where it is started is a part of this one and is stopped with it. Awaiting a
  // stopped task ends this one too; a failure is thrown again here.
  template <class U>
  auto await_transform(Task<U>&& task) {
    return task_details::Guarded<TaskAwaiter<U>>{{task._core, true}, this->core.get()};
  }
  template <class U>
  auto await_transform(Task<U>& task) {
    return task_details::Guarded<TaskAwaiter<U>>{{task._core, false}, this->core.get()};
  }
  template <class Awaitable>
  auto await_transform(Awaitable awaitable) {
    return task_details::Guarded<Awaitable>{std::move(awaitable), this->core.get()};
  }
};

// Where in the frame a waiting task goes on.
enum class TaskPoint { Update, PhysicsStep, BeforeUpdate, LateUpdate, FrameEnd };
ENUM_NAMES(TaskPoint, Update, PhysicsStep, BeforeUpdate, LateUpdate, FrameEnd)
enum class TaskClock { Game, Unscaled, Real };

// One wait of a task; made by the functions below.
class Wait {
 public:
  Wait(CancelToken first, CancelToken second)
      : _first(std::move(first)), _second(std::move(second)) {}
  Wait(Wait&&) = default;
  ~Wait();

  Wait&& At(TaskPoint point) && {
    _point = point;
    return std::move(*this);
  }

  bool await_ready() const { return false; }
  void Begin(TaskCore& task);
  void await_resume() {}

 private:
  friend class TaskSchedule;
  friend Wait WaitFrames(int, CancelToken, CancelToken);
  friend Wait WaitSeconds(double, TaskClock, CancelToken, CancelToken);
  friend Wait WaitForCondition(std::function<bool()>, CancelToken, CancelToken);
  friend Wait WaitPhysicsStep(CancelToken, CancelToken);
  bool IsDue();

  TokenWatch _first, _second;
  TaskPoint _point = TaskPoint::Update;
  TaskClock _clock = TaskClock::Game;
  std::function<bool()> _condition;
  int _frames = 0;
  double _seconds = -1;
  TaskCore* _task = nullptr;
  int64_t _startFrame = 0, _startPass = 0;
  double _due = 0;
  size_t _place = 0;
};

Wait WaitNextFrame(CancelToken = {}, CancelToken = {});
Wait WaitFrames(int frames, CancelToken = {}, CancelToken = {});
Wait WaitFrameEnd(CancelToken = {}, CancelToken = {});
Wait WaitPhysicsStep(CancelToken = {}, CancelToken = {});
// A wait of 0 seconds still gives up one frame.
Wait WaitSeconds(double seconds, CancelToken = {}, CancelToken = {});
Wait WaitSeconds(double seconds, TaskClock clock, CancelToken = {}, CancelToken = {});
// The condition is checked once a frame, after OnUpdate. A wait that begins later in the frame, or
// during OnUpdate, is checked from the next frame on.
Wait WaitForCondition(std::function<bool()> condition, CancelToken, CancelToken);
template <class Condition>
Wait WaitUntil(Condition&& condition, CancelToken first = {}, CancelToken second = {}) {
  static_assert(task_details::IsSafeInAwait<Condition>, "give this closure a name first");
  return WaitForCondition(condition, std::move(first), std::move(second));
}
// Runs the work on the background thread and continues when it is done. The work must not touch any
// object.
Task<> DoInBackground(std::function<void()> work);
// The same for work that is needed at a later moment: call the returned function then. It waits for
// the end of the work, or does it on the spot when the thread has not come to it yet.
std::function<void()> BeginInBackground(std::function<void()> work);
template <class Work>
Task<> WaitBackground(Work&& work) {
  static_assert(task_details::IsSafeInAwait<Work>, "give this closure a name first");
  return DoInBackground(work);
}

// The functions with which the frame loop drives all waits.
class TaskSchedule {
 public:
  static void BeginUpdates();  // OnUpdate begins: new conditions wait for the next frame
  static void Resume(TaskPoint point);
  static void ResumeRealTime();  // while the game is suspended only real-time waits go on
  static void StopAll();         // at the engine's end, including tasks without an owner

 private:
  static void ResumeDue(TaskPoint point, bool onlyRealTime);
  static void ResumeOne(std::vector<Wait*>& waits, size_t place, bool onlyRealTime);
};

// Hands work over to the main thread. It runs at the next frame's start, in order.
class MainThread {
 public:
  static void Post(std::function<void()> work);  // from any thread
  static void RunPosted();
  static void DropPosted();
};
