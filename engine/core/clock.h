#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>

// All times of a run. Game time is scaled and stops while the game is paused, unscaled time
// advances with the frames, real time never stops, UTC is the calendar.
class Clock {
 public:
  static int64_t Frame();

  static double Time();  // game time in seconds, as of this frame or physics step
  static float Delta();  // inside a physics step: the step's length
  static double UnscaledTime();
  static float UnscaledDelta();
  static double RealTime();  // since the engine started, also while suspended

  static void SetTimeScale(float scale);  // not below 0

  static float StepLength();  // of physics, 0.02 s unless set
  static void SetStepLength(float seconds);
  static double StepTime();
  static float LongestFrame();  // the most that one frame adds, 0.1 s unless set
  static void SetLongestFrame(float seconds);
  static bool IsInStep();

  static int64_t UtcSeconds();                 // since 1970
  static int64_t UtcMilliseconds();            // since 1970
  static int64_t UtcTicks();                   // 100 ns since the year 1
  static int64_t UtcDay();                     // days since 1970
  static std::string Iso(int64_t utcSeconds);  // 2026-01-31T12:00:00Z
  // The seconds since 1970 of such a text, of "2026-01-31 12:00:00" or "01/31/2026 12:00:00". A
  // date without a time is its midnight, whatever else follows it. None without a date.
  static std::optional<int64_t> ParseDate(const std::string& text);
  static int LocalOffsetSeconds();  // local time minus UTC at this moment

  // The engine's side: the frame loop advances the clock, tests replace its sources.
  struct State {
    int64_t frame = 0;
    double time = 0, unscaledTime = 0, stepTime = 0;
    float delta = 0, unscaledDelta = 0;
    float timeScale = 1, stepLength = 0.02f, longestFrame = 0.1f;
    bool inStep = false;
    double handTurnedRealTime = -1;  // below 0: the machine's clock
    int64_t handTurnedUtc = -1;      // milliseconds since 1970; below 0: the machine's clock
  };
  static State& Current();
};

// Times a piece of work.
class Stopwatch {
 public:
  Stopwatch() : _began(std::chrono::steady_clock::now()) {}
  void Restart() { _began = std::chrono::steady_clock::now(); }
  double Seconds() const {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - _began).count();
  }
  double Milliseconds() const { return Seconds() * 1000; }

 private:
  std::chrono::steady_clock::time_point _began;
};
