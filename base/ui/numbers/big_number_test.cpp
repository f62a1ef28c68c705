/*
 * Checks BigNumber through its text form and through its mantissa and exponent. The groups cover
 * writing and reading, arithmetic with borrows and carries, values that would overflow a double or
 * the exponent, and ordering around zero. Comparing with == demands identical mantissas, so some
 * inexact results are compared as text or with a tolerance.
 */
#include "base/ui/numbers/big_number.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace {

TEST(BigNumber, Texts) {
  struct Case {
    double value;
    const char* text;
  };
  // 999.999 stays without a unit because the unit is chosen before rounding, and HUGE_VAL shows
  // the largest finite double, 179.77 with exponent 102.
  for (auto [value, text] : std::initializer_list<Case>{{0, "0"},
                                                        {-5, "0"},
                                                        {0.5, "0.5"},
                                                        {0.001, "0"},
                                                        {998.9, "998.9"},
                                                        {999.999, "1000"},
                                                        {1500, "1.5K"},
                                                        {1e15, "1a"},
                                                        {5e-324, "0"},
                                                        {HUGE_VAL, "179.77ct"},
                                                        {std::nan(""), "0"}})
    EXPECT_EQ(BigNumber(value).ToString(), text) << value;
  EXPECT_EQ(BigNumber(1550).ToCompactString(0), "2K");
  EXPECT_THROW(BigNumber(1).ToCompactString(-1), std::out_of_range);
  EXPECT_EQ(PlxBigNumberExtensions::ToBigNumber("1.5K"), BigNumber(1500));
  EXPECT_EQ(BigNumber::FromString("-1K"), BigNumber::Zero());
}

TEST(BigNumber, Arithmetic) {
  BigNumber zero, half(0.5), one(1), k5(5000), k7(7000);
  EXPECT_EQ(half.Mantissa(), 500);
  EXPECT_EQ(half.Exponent(), -1);
  // 1e21 has exponent 7, one step past the distance at which the smaller operand still counts.
  EXPECT_EQ(BigNumber(1e21) + one, BigNumber(1e21));
  EXPECT_EQ(one + BigNumber(1e21), BigNumber(1e21));
  EXPECT_DOUBLE_EQ((BigNumber(1e6) + one).Mantissa(), 1.000001);
  EXPECT_EQ((BigNumber(999) + one).ToString(), "1K");
  EXPECT_EQ(k5 - k7, zero);
  EXPECT_EQ(k5 - k5, zero);
  EXPECT_EQ(half - zero, half);
  EXPECT_EQ((k7 - BigNumber(6500)).ToString(), "500");
  EXPECT_EQ(k5 * 0, zero);
  EXPECT_EQ(k5 / -1, zero);
  EXPECT_EQ(k5 * 2, BigNumber(10000));
  EXPECT_EQ((k5 / 0.001).ToString(), "5M");
}

TEST(BigNumber, StaysFinite) {
  // Each product overflows to infinity, is capped at the largest double and then split again, so
  // the exponent grows from 102 to 204 and 306.
  BigNumber huge = BigNumber(1.7e308) * 1e308 * HUGE_VAL;
  EXPECT_TRUE(std::isfinite(huge.Mantissa()));
  EXPECT_GT(huge, BigNumber(HUGE_VAL));
  EXPECT_EQ(BigNumber(5) * std::nan(""), BigNumber::Zero());
  EXPECT_EQ(BigNumber(5) / HUGE_VAL, BigNumber::Zero());
  // The exponent stays at INT32_MAX instead of wrapping to a negative one.
  EXPECT_GT(BigNumber(5, INT32_MAX) * 1e9, BigNumber(5));
}

TEST(BigNumber, Order) {
  BigNumber zero, half(0.5), almost(999), thousand(1000);
  EXPECT_LT(zero, half);
  EXPECT_LT(half, almost);
  EXPECT_GT(thousand, almost);
  EXPECT_LE(zero, BigNumber(-1));
  EXPECT_EQ(thousand.CompareTo(almost), 1);
  EXPECT_EQ(zero.CompareTo(half), -1);
}

}  // namespace
