/*
 * Checks the time helpers against a clock that is set by hand, so "now" is the same known number
 * in each expectation. The fixture sets the clock before a test and resets it afterwards. The
 * tests go through spans in whole seconds, progress as a share, and texts, mostly at the edges
 * where a result is cut off or clamped.
 */
#include "base/ui/utils/utils_time.h"

#include <gtest/gtest.h>

#include <climits>

#include "engine/core/clock.h"

namespace {

// In milliseconds, and half a second past a whole second.
constexpr int64_t kNow = 1'800'000'000'500;

class UtilsTimeTest : public testing::Test {
 protected:
  UtilsTimeTest() { Clock::Current().handTurnedUtc = kNow; }
  // The clock outlives the test, so a time left in it would reach the next one.
  ~UtilsTimeTest() override { Clock::Current() = {}; }
};

TEST_F(UtilsTimeTest, Spans) {
  EXPECT_EQ(UtilsTime::SecondsSince(0), 0);
  EXPECT_EQ(UtilsTime::SecondsSince(kNow + 5000), 0);
  // 5999 ms are 5 whole seconds: the rest is dropped, not rounded.
  EXPECT_EQ(UtilsTime::SecondsSince(kNow - 5999), 5);
  EXPECT_EQ(UtilsTime::ClampElapsedSeconds(kNow - 5999, 3), 3);
  EXPECT_EQ(UtilsTime::SecondsLeft(kNow - 1), 0);
  EXPECT_EQ(UtilsTime::SecondsLeft(INT64_MAX), INT_MAX);
  // The distance between these two does not even fit into 64 bits.
  EXPECT_EQ(UtilsTime::DurationSeconds(INT64_MIN, INT64_MAX), INT_MAX);
  // A month and more: its milliseconds do not fit into 32 bits.
  int64_t expire = UtilsTime::CreateExpireAfterSeconds(INT_MAX);
  EXPECT_EQ(expire, kNow + int64_t{INT_MAX} * 1000);
  EXPECT_EQ(UtilsTime::SecondsLeft(expire), INT_MAX);
  EXPECT_TRUE(UtilsTime::IsExpired(kNow));
  EXPECT_TRUE(UtilsTime::IsNowInRange(kNow, kNow));
}

TEST_F(UtilsTimeTest, Progress) {
  // An empty span counts as finished.
  EXPECT_EQ(UtilsTime::Progress01(kNow, kNow), 1);
  EXPECT_EQ(UtilsTime::Progress01(kNow + 1, kNow + 2), 0);
  // 1 of 4 ms has passed.
  EXPECT_EQ(UtilsTime::Progress01(kNow - 1, kNow + 3), 0.25f);
  EXPECT_EQ(UtilsTime::Progress01(kNow - 2, kNow - 1), 1);
}

TEST_F(UtilsTimeTest, Texts) {
  struct Case {
    int seconds;
    const char *automatic, *human;
  };
  // 90061 s are 25 h 1 min 1 s: one text lets the hours run past 24, the other splits off a day
  // and drops the seconds.
  for (auto [seconds, automatic, human] :
       std::initializer_list<Case>{{-5, "00:00", "0s"},
                                   {59, "00:59", "59s"},
                                   {60, "01:00", "1m 0s"},
                                   {3600, "01:00:00", "1h 0m"},
                                   {3700, "01:01:40", "1h 1m"},
                                   {90061, "25:01:01", "1d 1h 1m"}}) {
    EXPECT_EQ(UtilsTime::FormatAuto(seconds), automatic);
    EXPECT_EQ(UtilsTime::FormatHuman(seconds), human);
  }
  EXPECT_EQ(UtilsTime::FormatMMSS(3700), "61:40");
  EXPECT_EQ(UtilsTime::FormatTime(std::chrono::milliseconds(309999)), "05:09");
  EXPECT_EQ(UtilsTime::FormatTime(std::chrono::hours(30)), "30:00:00");
  EXPECT_EQ(UtilsTime::ToUnixSeconds(UtilsTime::FromUnixMilliseconds(1999)), 1);
}

}  // namespace
