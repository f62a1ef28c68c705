/*
 * Answers every time query from one state of the run, which the frame loop advances through
 * Current. During a physics step Time and Delta switch to the step's values, while the unscaled
 * times stay those of the frame. The UTC getters all build on UtcMilliseconds, so a hand-turned
 * UTC moves them together.
 */
#include "engine/core/clock.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <ctime>

#include "engine/core/run_static.h"

namespace {

struct RunClock : Clock::State {
  Stopwatch real;
};
RunStatic<RunClock> s_clock;

// The 719162 days from the year 1 to 1970, in ticks of 100 ns.
constexpr int64_t kTicksAt1970 = 621355968000000000;

}  // namespace

Clock::State& Clock::Current() { return *s_clock; }

int64_t Clock::Frame() { return s_clock->frame; }
double Clock::Time() { return s_clock->inStep ? s_clock->stepTime : s_clock->time; }
float Clock::Delta() { return s_clock->inStep ? s_clock->stepLength : s_clock->delta; }
double Clock::UnscaledTime() { return s_clock->unscaledTime; }
float Clock::UnscaledDelta() { return s_clock->unscaledDelta; }

double Clock::RealTime() {
  // 0 counts as hand-turned; only a negative value selects the stopwatch.
  return s_clock->handTurnedRealTime >= 0 ? s_clock->handTurnedRealTime : s_clock->real.Seconds();
}

void Clock::SetTimeScale(float scale) {
  // NaN and infinity leave the old scale in place, and -2 becomes 0.
  if (std::isfinite(scale)) s_clock->timeScale = std::max(scale, 0.0f);
}

float Clock::StepLength() { return s_clock->stepLength; }
void Clock::SetStepLength(float seconds) {
  if (std::isfinite(seconds) && seconds > 0) s_clock->stepLength = seconds;
}
double Clock::StepTime() { return s_clock->stepTime; }
float Clock::LongestFrame() { return s_clock->longestFrame; }
void Clock::SetLongestFrame(float seconds) {
  if (std::isfinite(seconds) && seconds > 0) s_clock->longestFrame = seconds;
}
bool Clock::IsInStep() { return s_clock->inStep; }

int64_t Clock::UtcMilliseconds() {
  if (s_clock->handTurnedUtc >= 0) return s_clock->handTurnedUtc;
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}
int64_t Clock::UtcSeconds() { return UtcMilliseconds() / 1000; }
int64_t Clock::UtcTicks() { return kTicksAt1970 + UtcMilliseconds() * 10000; }
int64_t Clock::UtcDay() { return UtcSeconds() / 86400; }

std::string Clock::Iso(int64_t utcSeconds) {
  time_t time = utcSeconds;
  tm parts{};
  gmtime_r(&time, &parts);
  char text[32];
  std::strftime(text, sizeof text, "%Y-%m-%dT%H:%M:%SZ", &parts);
  return text;
}

std::optional<int64_t> Clock::ParseDate(const std::string& text) {
  using namespace std::chrono;
  int year = 0, hour = 0, minute = 0, second = 0;
  unsigned month = 0, day = 0;
  // "01/31/2026" stops the first pattern at the slash with one number read, so the second pattern
  // reads it afresh. Three numbers are enough: the time then keeps its zeros. %*c skips the T or
  // the space.
  if (std::sscanf(text.c_str(), "%4d-%2u-%2u%*c%2d:%2d:%2d", &year, &month, &day, &hour, &minute,
                  &second) < 3 &&
      std::sscanf(text.c_str(), "%2u/%2u/%4d%*c%2d:%2d:%2d", &month, &day, &year, &hour, &minute,
                  &second) < 3)
    return std::nullopt;
  year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
  // Turns down dates that the calendar lacks, such as 2026-02-30.
  if (!date.ok()) return std::nullopt;
  // The text is taken as UTC: 1970-01-02 00:00:10 gives 86400 + 10 = 86410.
  return (sys_days(date) + hours(hour) + minutes(minute) + seconds(second))
      .time_since_epoch()
      .count();
}

int Clock::LocalOffsetSeconds() {
  time_t now = UtcSeconds();
  tm parts{};
  localtime_r(&now, &parts);
  return static_cast<int>(parts.tm_gmtoff);
}
