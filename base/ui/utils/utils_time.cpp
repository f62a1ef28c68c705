/*
 * Measures spans between millisecond stamps and turns them into seconds, durations, shares and
 * texts. Each span goes through SpanMs, which is never negative and stops at the largest value,
 * and then through ToSeconds or ToDuration, which fit it into the narrower type. The functions
 * relative to now read the clock on each call, so two calls in a row can see different times.
 */
#include "base/ui/utils/utils_time.h"

#include <algorithm>
#include <climits>

#include "base/ui/utils/utils_math.h"
#include "engine/core/clock.h"
#include "engine/core/number_text.h"

namespace UtilsTime {
namespace {

using std::chrono::milliseconds;
using std::chrono::seconds;

// From one stamp to a later one; 0 when it is not later.
int64_t SpanMs(int64_t start, int64_t end) {
  // With end above start the difference can only overflow upwards, so INT64_MAX is the right limit
  // below.
  if (end <= start) return 0;
  int64_t span;
  return __builtin_sub_overflow(end, start, &span) ? INT64_MAX : span;
}

// Cuts to whole seconds, so 1999 ms is 1, and limits the count before the cast, which could not
// hold a longer span.
int ToSeconds(int64_t ms) { return static_cast<int>(std::min<int64_t>(ms / 1000, INT_MAX)); }

Duration ToDuration(int64_t ms) {
  // Duration counts microseconds, so the conversion multiplies by 1000. The limit is the largest
  // number of whole milliseconds that survives this; SpanMs can return more.
  return milliseconds(std::min(ms, std::chrono::floor<milliseconds>(Duration::max()).count()));
}

// Without the test, a stamp of 0 would count as saved in 1970 and give a span of decades.
int64_t SinceMs(int64_t savedUnixMs) { return savedUnixMs > 0 ? SpanMs(savedUnixMs, NowMs()) : 0; }

std::string Padded(int64_t number) { return NumberText::Format(number, "D2"); }

}  // namespace

int64_t NowMs() { return Clock::UtcMilliseconds(); }
int64_t NowSeconds() { return Clock::UtcSeconds(); }

int64_t ToUnixSeconds(DateTime time) {
  // Rounds down also before 1970: half a second before it is -1, where a plain cast would give 0.
  return std::chrono::floor<seconds>(time).time_since_epoch().count();
}
int64_t ToUnixMilliseconds(DateTime time) {
  return std::chrono::floor<milliseconds>(time).time_since_epoch().count();
}
DateTime FromUnixSeconds(int64_t count) { return DateTime(seconds(count)); }
DateTime FromUnixMilliseconds(int64_t count) { return DateTime(milliseconds(count)); }

int64_t CreateSaveTime() { return NowMs(); }
bool IsValidSaveTime(int64_t savedUnixMs) { return savedUnixMs > 0; }
int SecondsSince(int64_t savedUnixMs) { return ToSeconds(SinceMs(savedUnixMs)); }
Duration TimeSince(int64_t savedUnixMs) { return ToDuration(SinceMs(savedUnixMs)); }

int DurationSeconds(int64_t startUnixMs, int64_t endUnixMs) {
  return ToSeconds(SpanMs(startUnixMs, endUnixMs));
}

// The count is widened before multiplying, since an int product would overflow beyond about 24
// days.
int64_t CreateExpireAfterSeconds(int count) { return NowMs() + int64_t{count} * 1000; }
// The stamp itself already counts as expired. SecondsLeft reaches 0 up to a second earlier,
// because it cuts the last 999 ms, so 0 seconds left does not mean expired.
bool IsExpired(int64_t expireUnixMs) { return NowMs() >= expireUnixMs; }
int SecondsLeft(int64_t expireUnixMs) { return ToSeconds(SpanMs(NowMs(), expireUnixMs)); }
Duration TimeLeft(int64_t expireUnixMs) { return ToDuration(SpanMs(NowMs(), expireUnixMs)); }

bool IsNowInRange(int64_t startUnixMs, int64_t endUnixMs) {
  // Read once, so that both ends are compared with the same moment.
  int64_t now = NowMs();
  return startUnixMs <= now && now <= endUnixMs;
}

int ClampElapsedSeconds(int64_t savedUnixMs, int maxSeconds) {
  return std::min(SecondsSince(savedUnixMs), maxSeconds);
}

int64_t ClampUnix(int64_t unixMs, int64_t min, int64_t max) {
  return UtilsMath::Clamp(unixMs, min, max);
}

float Progress01(int64_t startUnixMs, int64_t endUnixMs) {
  // An empty or reversed range counts as finished; To01F would return 0 for its span of 0.
  if (startUnixMs >= endUnixMs) return 1;
  // Before the start this is 0. From 1000 to 5000, at 2000, the share is 1000 / 4000 = 0.25.
  auto past = static_cast<double>(SpanMs(startUnixMs, NowMs()));
  return UtilsMath::To01F(past, static_cast<double>(SpanMs(startUnixMs, endUnixMs)));
}

// Hours appear only from 3600 seconds on and do not wrap at 24. For 3909 seconds the parts are 1,
// 65 % 60 = 5 and 9, or 01:05:09.
std::string FormatTime(Duration duration) {
  int64_t total = std::chrono::duration_cast<seconds>(duration).count();
  std::string text = Padded(total / 60 % 60) + ":" + Padded(total % 60);
  return total >= 3600 ? Padded(total / 3600) + ":" + text : text;
}

std::string FormatMMSS(int count) {
  count = std::max(count, 0);
  return Padded(count / 60) + ":" + Padded(count % 60);
}

// The remainder passed on is below an hour, so the minutes stay below 60: 90061 leaves 25 hours
// and 61 seconds, or 25:01:01.
std::string FormatHHMMSS(int count) {
  count = std::max(count, 0);
  return Padded(count / 3600) + ":" + FormatMMSS(count % 3600);
}

std::string FormatAuto(int count) { return count < 3600 ? FormatMMSS(count) : FormatHHMMSS(count); }
std::string FormatTimeLeft(int64_t expireUnixMs) { return FormatAuto(SecondsLeft(expireUnixMs)); }
std::string FormatTimeSince(int64_t savedUnixMs) { return FormatAuto(SecondsSince(savedUnixMs)); }

// The largest unit that is not zero decides which units are shown, and smaller ones appear even
// when 0. Seconds are dropped from one hour on: 90061 has 1501 minutes, 25 hours and 1 day, which
// gives "1d 1h 1m".
std::string FormatHuman(int count) {
  auto with = [](int number, const char* unit) { return std::to_string(number) + unit; };
  count = std::max(count, 0);
  int minutes = count / 60, hours = minutes / 60, days = hours / 24;
  if (days > 0) return with(days, "d ") + with(hours % 24, "h ") + with(minutes % 60, "m");
  if (hours > 0) return with(hours, "h ") + with(minutes % 60, "m");
  if (minutes > 0) return with(minutes, "m ") + with(count % 60, "s");
  return with(count, "s");
}

}  // namespace UtilsTime
