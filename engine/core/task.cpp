/*
 * Runs coroutine tasks in steps between waits. A waiting task's Wait enters the list for its point
 * in the frame; ResumeDue walks that list, takes out the due waits and calls Run, which goes on to
 * the next wait or to End. End destroys the frame, whose waits and awaiters unregister themselves
 * in their destructors, and then resumes or stops the tasks that awaited this one. Work on the
 * background thread reports back through a flag that a waiting task polls.
 */
#include "engine/core/task.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"

namespace {

constexpr double kTolerance = 1e-6;  // sixty frames of 1/60 s make one second
int runningCount = 0;

struct Schedule {
  // One list per TaskPoint, indexed by its value. An ended wait leaves null in its slot until
  // ResumeDue closes the gaps.
  std::vector<Wait*> waits[5];
  int64_t pass = 0;
  int64_t steps = 0;
};
RunStatic<Schedule> s_schedule;

void LogFailure(const std::exception_ptr& failure, const Object* owner) {
  try {
    std::rethrow_exception(failure);
  } catch (const std::exception& error) {
    Log::Error(std::string("a task failed: ") + error.what(), owner);
  } catch (...) {
    Log::Error("a task failed", owner);
  }
}

}  // namespace

TaskCore::TaskCore() { ++runningCount; }

TaskCore::~TaskCore() {
  if (_failure && !_failureTaken) LogFailure(_failure, _failedFor.Get());
}

int TaskCore::RunningCount() { return runningCount; }

void TaskCore::Run() {
  // End destroys the frame, and with it the promise's reference to this core, which may be the
  // last one besides this.
  auto keep = shared_from_this();
  _isRunning = true;
  _frame.resume();
  _isRunning = false;
  if (_frame.done()) {
    End(_failure ? Status::Failed : Status::Done);
  } else if (_stopRequested) {
    End(Status::Stopped);
  }
}

void TaskCore::Stop() {
  if (_status != Status::Running) return;
  _stopRequested = true;
  // A frame must not be destroyed while it executes. For a running task only the request is kept:
  // Guarded lets it suspend at its next co_await, and Run then ends it.
  if (!_isRunning) End(Status::Stopped);
}

void TaskCore::End(Status status) {
  if (_status != Status::Running) return;
  auto keep = shared_from_this();
  // Set before the frame is destroyed, so that a Stop called from a destructor in that frame
  // returns at once.
  _status = status;
  --runningCount;
  if (status == Status::Failed) _failedFor = LinkedTo();
  Unlink();
  _frame.destroy();
  _frame = nullptr;
  std::vector<TaskAwaiterBase*> awaiters = std::move(_awaiters);
  _awaiters.clear();
  std::vector<std::shared_ptr<TaskCore>> waiting;
  // All waiting tasks are held and their awaiters detached before the first goes on, since
  // resuming one can stop or destroy another.
  for (TaskAwaiterBase* awaiter : awaiters) {
    waiting.push_back(awaiter->_waiting->shared_from_this());
    awaiter->_waiting = nullptr;
  }
  for (auto& task : waiting) {
    if (task->_status != Status::Running) continue;
    if (status == Status::Stopped)
      task->Stop();
    else
      task->Run();
  }
}

void TaskCore::StopAllOf(Object& owner) {
  // Stop unlinks a task from its owner, so the tasks are collected before the first is stopped.
  std::vector<std::shared_ptr<TaskCore>> tasks;
  for (OwnedLink* link = owner.FirstLink(); link; link = link->Next())
    if (auto* task = dynamic_cast<TaskCore*>(link)) tasks.push_back(task->shared_from_this());
  for (auto& task : tasks) task->Stop();
}

TaskAwaiterBase::~TaskAwaiterBase() {
  // Past this check the waiting frame is being unwound early. A task awaited where it was started
  // is stopped too; one awaited through a named handle runs on.
  if (!_task || !_waiting) return;
  std::erase(_task->_awaiters, this);
  if (_endsWithIt) _task->Stop();
}

void TaskAwaiterBase::Begin(TaskCore& waiting) {
  if (_task->GetStatus() == TaskCore::Status::Stopped) {
    waiting.Stop();
    return;
  }
  _waiting = &waiting;
  _task->_awaiters.push_back(this);
}

void TaskAwaiterBase::RethrowFailure() {
  if (!_task->_failure) return;
  _task->_failureTaken = true;
  std::rethrow_exception(_task->_failure);
}

void CancelToken::Cancel() {
  if (!_source) return;
  std::shared_ptr<Source> source = std::move(_source);
  _source.reset();
  if (source->cancelled) return;
  source->cancelled = true;
  // Stop can remove further watches, so the front is read afresh each time. End comes first: a
  // running task is only flagged by Stop, and its watch would stay in front without end.
  while (!source->watches.empty()) {
    TokenWatch* watch = source->watches.front();
    TaskCore* task = watch->_task;
    watch->End();
    task->Stop();
  }
}

void TokenWatch::Begin(TaskCore& task) {
  if (!_token._source || _task) return;
  if (_token._source->cancelled) {
    task.Stop();
    return;
  }
  _task = &task;
  _token._source->watches.push_back(this);
}

void TokenWatch::End() {
  if (!_task) return;
  _task = nullptr;
  std::erase(_token._source->watches, this);
}

Wait::~Wait() {
  // Clearing the slot instead of erasing it keeps the _place of other waits right, even while
  // ResumeDue walks the list.
  if (_task) s_schedule->waits[static_cast<int>(_point)][_place] = nullptr;
}

void Wait::Begin(TaskCore& task) {
  _task = &task;
  _startFrame = Clock::Frame();
  _startPass = s_schedule->pass;
  if (_point == TaskPoint::PhysicsStep) _startPass = s_schedule->steps;
  if (_seconds >= 0) {
    double now = _clock == TaskClock::Game       ? Clock::Time()
                 : _clock == TaskClock::Unscaled ? Clock::UnscaledTime()
                                                 : Clock::RealTime();
    _due = now + _seconds;
  }
  auto& waits = s_schedule->waits[static_cast<int>(_point)];
  _place = waits.size();
  waits.push_back(this);
  // Either may end the task; then the frame with this wait is unwound by whoever runs it.
  _first.Begin(task);
  _second.Begin(task);
}

bool Wait::IsDue() {
  if (_condition) {
    // Begun in frame 10 before BeginUpdates raises the pass from 6 to 7, a condition is checked in
    // that same frame. Begun in pass 7, it is left until frame 11.
    if (_startPass == s_schedule->pass && _startFrame == Clock::Frame()) return false;
    return _condition();
  }
  if (_seconds >= 0) {
    if (_startFrame == Clock::Frame()) return false;
    double now = _clock == TaskClock::Game       ? Clock::Time()
                 : _clock == TaskClock::Unscaled ? Clock::UnscaledTime()
                                                 : Clock::RealTime();
    return now >= _due - kTolerance;
  }
  if (_point == TaskPoint::PhysicsStep) return s_schedule->steps > _startPass;
  // WaitFrames(1) begun in frame 10 is due in frame 11. WaitFrameEnd leaves _frames at 0, so it is
  // due the next time the frame-end list is walked, even in frame 10.
  return Clock::Frame() - _startFrame >= _frames;
}

void TaskSchedule::BeginUpdates() { ++s_schedule->pass; }

void TaskSchedule::ResumeDue(TaskPoint point, bool onlyRealTime) {
  auto& waits = s_schedule->waits[static_cast<int>(point)];
  // Resumed tasks append their new waits behind this count, so those are first looked at in the
  // next call and cannot keep this loop going.
  size_t count = waits.size();
  for (size_t i = 0; i < count; ++i) ResumeOne(waits, i, onlyRealTime);
  size_t kept = 0;
  for (Wait* wait : waits) {
    if (!wait) continue;
    wait->_place = kept;
    waits[kept++] = wait;
  }
  waits.resize(kept);
}

void TaskSchedule::ResumeOne(std::vector<Wait*>& waits, size_t place, bool onlyRealTime) {
  Wait* wait = waits[place];
  if (!wait || (onlyRealTime && (wait->_seconds < 0 || wait->_clock != TaskClock::Real))) return;
  TaskCore* task = wait->_task;
  try {
    if (!wait->IsDue()) return;
  } catch (const std::exception& error) {
    Log::Error(std::string("a wait's condition failed: ") + error.what(), task->LinkedTo());
    task->Stop();
    return;
  }
  if (waits[place] != wait) return;  // the condition has ended its own task
  // Run goes past the co_await and may destroy the wait, so the slot and both tokens let go of it
  // first.
  waits[place] = nullptr;
  wait->_task = nullptr;
  wait->_first.End();
  wait->_second.End();
  task->Run();
}

void TaskSchedule::Resume(TaskPoint point) {
  if (point == TaskPoint::PhysicsStep) ++s_schedule->steps;
  ResumeDue(point, false);
}

void TaskSchedule::ResumeRealTime() { ResumeDue(TaskPoint::Update, true); }

void TaskSchedule::StopAll() {
  // Unwinding a frame may start new tasks whose waits join these lists, so the size is read again
  // at each step.
  for (auto& waits : s_schedule->waits)
    for (size_t i = 0; i < waits.size(); ++i)
      if (waits[i]) waits[i]->_task->Stop();
}

Wait WaitNextFrame(CancelToken first, CancelToken second) {
  return WaitFrames(1, std::move(first), std::move(second));
}

Wait WaitFrames(int frames, CancelToken first, CancelToken second) {
  Wait wait(std::move(first), std::move(second));
  wait._frames = frames < 1 ? 1 : frames;
  return wait;
}

Wait WaitFrameEnd(CancelToken first, CancelToken second) {
  Wait wait(std::move(first), std::move(second));
  return std::move(wait).At(TaskPoint::FrameEnd);
}

Wait WaitPhysicsStep(CancelToken first, CancelToken second) {
  Wait wait(std::move(first), std::move(second));
  return std::move(wait).At(TaskPoint::PhysicsStep);
}

Wait WaitSeconds(double seconds, CancelToken first, CancelToken second) {
  return WaitSeconds(seconds, TaskClock::Game, std::move(first), std::move(second));
}

Wait WaitSeconds(double seconds, TaskClock clock, CancelToken first, CancelToken second) {
  Wait wait(std::move(first), std::move(second));
  wait._seconds = seconds > 0 ? seconds : 0;
  wait._clock = clock;
  return wait;
}

Wait WaitForCondition(std::function<bool()> condition, CancelToken first, CancelToken second) {
  Wait wait(std::move(first), std::move(second));
  wait._condition = std::move(condition);
  return wait;
}

namespace {

// One thread for all background work; joined when the engine stops.
class Background {
 public:
  // Work not yet begun is dropped; work already running is finished before the join returns.
  ~Background() {
    {
      std::lock_guard guard(_lock);
      _ends = true;
      _awaited.clear();
      _ahead.clear();
    }
    _wake.notify_all();
    if (_thread.joinable()) _thread.join();
  }
  // Work that a task waits for goes before work done in advance.
  void RunAwaited(std::function<void()> work) { Run(_awaited, std::move(work)); }
  void RunAhead(std::function<void()> work) { Run(_ahead, std::move(work)); }

 private:
  using Queue = std::deque<std::function<void()>>;
  void Run(Queue& queue, std::function<void()> work) {
    std::lock_guard guard(_lock);
    if (!_thread.joinable()) _thread = std::thread([this] { Loop(); });
    queue.push_back(std::move(work));
    _wake.notify_one();
  }
  void Loop() {
    std::unique_lock guard(_lock);
    while (true) {
      _wake.wait(guard, [this] { return _ends || !_awaited.empty() || !_ahead.empty(); });
      if (_ends) return;
      Queue& queue = _awaited.empty() ? _ahead : _awaited;
      // Moved out of the queue so that the lock is free while it runs and other threads can add
      // work.
      std::function<void()> work = std::move(queue.front());
      queue.pop_front();
      guard.unlock();
      work();
      guard.lock();
    }
  }

  std::mutex _lock;
  std::condition_variable _wake;
  Queue _awaited, _ahead;
  std::thread _thread;
  bool _ends = false;
};
RunStatic<std::unique_ptr<Background>> s_background{[] { return std::make_unique<Background>(); }};

}  // namespace

std::function<void()> BeginInBackground(std::function<void()> work) {
  struct Once {
    std::once_flag flag;
    std::function<void()> work;
  };
  auto once = std::make_shared<Once>();
  once->work = std::move(work);
  // Whichever side calls first does the work, and the other blocks until it has finished. If it
  // throws, the flag stays unset and the next call runs it again.
  std::function<void()> finish = [once] {
    std::call_once(once->flag, [&work = once->work] {
      work();
      work = nullptr;  // with all that it holds
    });
  };
  (*s_background)->RunAhead([finish] {
    try {
      finish();
    } catch (...) {  // the returned function runs it again and throws there
    }
  });
  return finish;
}

Task<> DoInBackground(std::function<void()> work) {
  struct Outcome {
    std::atomic<bool> done = false;
    std::exception_ptr failure;
  };
  // Shared with the background closure, because this task may be stopped, and its frame destroyed,
  // while the work still runs.
  auto outcome = std::make_shared<Outcome>();
  (*s_background)->RunAwaited([outcome, work = std::move(work)] {
    try {
      work();
    } catch (...) {
      outcome->failure = std::current_exception();
    }
    outcome->done = true;
    outcome->done.notify_one();
  });
  // A plain pointer keeps the closure trivially destructible, as WaitUntil demands; outcome in
  // this frame keeps the flag alive.
  std::atomic<bool>* done = &outcome->done;
  // A clock turned by hand waits for the work, so that frames do not depend on the machine.
  co_await WaitUntil([done] {
    if (Clock::Current().handTurnedRealTime >= 0) done->wait(false);
    return done->load();
  });
  if (outcome->failure) std::rethrow_exception(outcome->failure);
}

namespace {
struct Posted {
  std::mutex lock;
  std::vector<std::function<void()>> work;
};
Posted& posted = *new Posted;
}  // namespace

void MainThread::Post(std::function<void()> work) {
  std::lock_guard guard(posted.lock);
  posted.work.push_back(std::move(work));
}

void MainThread::RunPosted() {
  std::vector<std::function<void()>> work;
  {
    std::lock_guard guard(posted.lock);
    // The functions run without the lock, so one of them may call Post; what it adds runs in the
    // next call.
    work.swap(posted.work);
  }
  for (auto& function : work) {
    if (!function) continue;
    try {
      function();
    } catch (const std::exception& error) {
      Log::Error(std::string("work handed to the main thread failed: ") + error.what());
    }
  }
}

void MainThread::DropPosted() {
  // Declared before the guard and so destroyed after it: the functions' destructors run with the
  // lock released.
  std::vector<std::function<void()>> work;
  std::lock_guard guard(posted.lock);
  work.swap(posted.work);
}
