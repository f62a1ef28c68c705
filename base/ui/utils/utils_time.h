#pragma once

#include <chrono>
#include <cstdint>
#include <string>

// Time stamps, and texts of durations. A stamp counts milliseconds since 1970 in UTC;
// 0 or less means that nothing was saved. Spans in whole seconds are cut, not rounded.
namespace UtilsTime {

using Duration = std::chrono::microseconds;
using DateTime = std::chrono::sys_time<Duration>;

int64_t NowMs();
int64_t NowSeconds();
int64_t ToUnixSeconds(DateTime time);
int64_t ToUnixMilliseconds(DateTime time);
DateTime FromUnixSeconds(int64_t seconds);
DateTime FromUnixMilliseconds(int64_t milliseconds);

int64_t CreateSaveTime();
bool IsValidSaveTime(int64_t savedUnixMs);
int SecondsSince(int64_t savedUnixMs);  // 0 for nothing saved and for the future
Duration TimeSince(int64_t savedUnixMs);
int DurationSeconds(int64_t startUnixMs, int64_t endUnixMs);
int64_t CreateExpireAfterSeconds(int seconds);
bool IsExpired(int64_t expireUnixMs);
int SecondsLeft(int64_t expireUnixMs);
Duration TimeLeft(int64_t expireUnixMs);
bool IsNowInRange(int64_t startUnixMs, int64_t endUnixMs);  // both ends included
int ClampElapsedSeconds(int64_t savedUnixMs, int maxSeconds);
int64_t ClampUnix(int64_t unixMs, int64_t min, int64_t max);
float Progress01(int64_t startUnixMs, int64_t endUnixMs);

std::string FormatTime(Duration duration);  // "05:09", from one hour on "01:05:09"
std::string FormatMMSS(int seconds);        // 3700 is "61:40"
std::string FormatHHMMSS(int seconds);      // 90061 is "25:01:01"
std::string FormatAuto(int seconds);        // with hours from one hour on
std::string FormatTimeLeft(int64_t expireUnixMs);
std::string FormatTimeSince(int64_t savedUnixMs);
std::string FormatHuman(int seconds);  // "1d 1h 1m", "1h 0m", "1m 0s", "59s"

}  // namespace UtilsTime
