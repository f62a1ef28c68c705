/*
 * Checks the formulas at their edges, such as empty ranges, zero divisors, ties and NaN, and the
 * weighted picks by counting many draws.
 */
#include "base/ui/utils/utils_math.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/core/random.h"

namespace {

TEST(UtilsMath, Formulas) {
  EXPECT_EQ(UtilsMath::Lerp(10, 20, 1.5), 25);
  EXPECT_EQ(UtilsMath::InverseLerp(2, 2, 5), 0);
  EXPECT_EQ(UtilsMath::Remap(0, 10, 0, 100, 15), 150);
  EXPECT_EQ(UtilsMath::To01(15, 10), 1);
  EXPECT_EQ(UtilsMath::To01(15, 0), 0);
  EXPECT_EQ(UtilsMath::DivSafe(1, 0, 7), 7);
  // With the limits swapped, 5 is below min and gives 10, while 15 is not below min but above max
  // and gives 0.
  EXPECT_EQ(UtilsMath::Clamp(5, 10, 0), 10);
  EXPECT_EQ(UtilsMath::Clamp(15.0, 10.0, 0.0), 0);
  // NaN fails both comparisons and so comes back unchanged.
  EXPECT_TRUE(std::isnan(UtilsMath::Clamp(std::nan(""), 0.0, 1.0)));
  EXPECT_EQ(UtilsMath::RoundTo(0.125, 2), 0.12);
  EXPECT_EQ(UtilsMath::RoundTo(-2.5, 0), -2);
  EXPECT_EQ(UtilsMath::RoundTo(1e300, 15), 1e300);
  EXPECT_THROW(UtilsMath::RoundTo(1, 16), std::out_of_range);
}

TEST(UtilsProbability, PicksByWeight) {
  // Resetting the global generator affects only RandomWithProbably. The other function draws from
  // its own generator, so its counts differ from run to run and need the wide tolerance: the
  // expected spread is about 61, far less than 400.
  Random::ResetGlobal(4);
  std::vector<int> counts(3), floatCounts(3);
  for (int i = 0; i < 20000; ++i) {
    ++counts[UtilsProbability::RandomWithProbability({1, 0, 3})];
    ++floatCounts[UtilsProbability::RandomWithProbably({1, 0, 3})];
  }
  for (const auto& found : {counts, floatCounts}) {
    EXPECT_NEAR(found[0], 5000, 400);
    EXPECT_EQ(found[1], 0);
  }
  EXPECT_EQ(UtilsProbability::RandomWithProbability({}), 0);
  EXPECT_EQ(UtilsProbability::RandomWithProbably({0, 0}), 0);
  EXPECT_FALSE(UtilsProbability::IsOccurrence(0));
  EXPECT_EQ(UtilsProbability::RandomInt(3, 3), 3);
  EXPECT_THROW(UtilsProbability::RandomInt(4, 3), std::out_of_range);
}

}  // namespace
