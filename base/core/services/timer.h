/*
 * Timers that move only when Tick is called. Timer keeps the time, the running flag and the
 * callbacks; Start and Stop call back only when the flag really changes. The countdown lowers the
 * time and stops itself at zero, while the stopwatch adds it up.
 */
#pragma once

#include <algorithm>
#include <functional>

namespace Parlex {

// Measures seconds; its owner has to tick it.
class Timer {
 public:
  explicit Timer(float initialTime) : _initialTime(initialTime), _time(initialTime) {}
  virtual ~Timer() = default;

  std::function<void()> OnStarted, OnStopped;

  virtual void Tick(float deltaTime) = 0;

  float Time() const { return _time; }
  void SetTime(float time) { _time = time; }
  bool IsRunning() const { return _isRunning; }
  // For a countdown this is the share left: 4 of 10 seconds gives 0.4.
  float Progress() const { return _initialTime > 0 ? _time / _initialTime : 1; }

  void Start() {  // one that runs already starts over
    _time = _initialTime;
    if (std::exchange(_isRunning, true)) return;
    if (OnStarted) OnStarted();
  }
  void Stop() {
    if (!std::exchange(_isRunning, false)) return;
    if (OnStopped) OnStopped();
  }
  // Pause and Resume keep the time and call neither callback.
  void Pause() { _isRunning = false; }
  void Resume() { _isRunning = true; }
  void Reset() { _time = _initialTime; }

 protected:
  float _initialTime;

 private:
  float _time;
  bool _isRunning = false;
};

class CountdownTimer final : public Timer {
 public:
  using Timer::Timer;

  void Tick(float deltaTime) override {
    if (!IsRunning()) return;
    SetTime(std::max(0.0f, Time() - deltaTime));
    if (IsFinished()) Stop();
  }
  bool IsFinished() const { return Time() <= 0; }

  using Timer::Reset;
  void Reset(float duration) {
    // Set first, because Reset() copies it into the time; later starts use the new duration too.
    // The running flag is untouched.
    _initialTime = duration;
    Reset();
  }
};

class StopwatchTimer final : public Timer {
 public:
  // Starting from 0 makes each Start count from zero, and Progress stays 1.
  StopwatchTimer() : Timer(0) {}

  void Tick(float deltaTime) override {
    if (IsRunning()) SetTime(Time() + deltaTime);
  }
  float Elapsed() const { return Time(); }
};

}  // namespace Parlex
