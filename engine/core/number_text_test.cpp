/*
 * Pins down the text that NumberText writes and the texts it accepts as numbers. Format and Parse
 * are checked through tables whose failing rows print their input; the other functions have single
 * checks. The tests share no state but the C locale of the process, which the last one changes and
 * puts back.
 */
#include "engine/core/number_text.h"

#include <gtest/gtest.h>

#include <clocale>
#include <cmath>
#include <limits>

namespace {

TEST(NumberText, Patterns) {
  struct Case {
    double value;
    const char *pattern, *text;
  };
  // The sign goes when nothing but zero is left: -0.4 becomes "0", not "-0". A carry can also add
  // a digit or a separator and use up the decimals: 9.996 becomes "10" under "0.##", and 999.5
  // becomes "1,000".
  for (auto [value, pattern, text] :
       std::initializer_list<Case>{{1.005, "0.00", "1.01"},  // the nearest double lies below
                                   {2.5, "0", "3"},
                                   {-2.5, "0", "-3"},
                                   {-0.4, "0", "0"},
                                   {0.5, "0", "1"},
                                   {0.006, "0.##", "0.01"},
                                   {0.004, "0.##", "0"},
                                   {9.996, "0.##", "10"},
                                   {99.5, "0", "100"},
                                   {1.5, "0.##", "1.5"},
                                   {1.5, "0.00", "1.50"},
                                   {0, "0.00", "0.00"},
                                   {0, "0.##", "0"},
                                   {7, "00", "07"},
                                   {123, "00", "123"},
                                   {0.3, "0.00s", "0.30s"},
                                   {1e21, "0", "1000000000000000000000"},
                                   {1234567.6, "N0", "1,234,568"},
                                   {999.5, "N0", "1,000"},
                                   {100, "#,##0", "100"},
                                   {-1234.5, "N2", "-1,234.50"},
                                   {1234.5, "F2", "1234.50"},
                                   {std::numeric_limits<double>::infinity(), "0.##", "∞"},
                                   {-std::numeric_limits<double>::infinity(), "N0", "-∞"},
                                   {std::nan(""), "0", "NaN"}})
    EXPECT_EQ(NumberText::Format(value, pattern), text) << value << " " << pattern;

  // The separators are given as decimal first, then group. With one decimal .25 is a tie, so it
  // goes away from zero to 3.
  EXPECT_EQ(NumberText::Format(1234567.25, "N1", {",", "."}), "1.234.567,3");
  EXPECT_EQ(NumberText::WithDecimals(12.3456, 3), "12.346");
  EXPECT_EQ(NumberText::WithDecimals(12.5, -1), "13");
}

TEST(NumberText, WholeNumbersAreExact) {
  // INT64_MIN has no positive counterpart in int64_t. Format negates it as unsigned, where 0 -
  // 2^63 is 2^63 again, the right magnitude.
  EXPECT_EQ(NumberText::Format(INT64_MIN, "0"), "-9223372036854775808");
  // A double would round this to 18446744073709551616, so whole numbers must not pass through one.
  EXPECT_EQ(NumberText::Format(UINT64_MAX, "N0"), "18,446,744,073,709,551,615");
  EXPECT_EQ(NumberText::Format(5, "D2"), "05");
  // The sign doesn't count towards the two digits.
  EXPECT_EQ(NumberText::Format(-5, "D2"), "-05");
  EXPECT_EQ(NumberText::Format(10, "X2"), "0A");
  EXPECT_EQ(NumberText::Format(300, "X2"), "12C");
}

TEST(NumberText, ShortestReadsBack) {
  EXPECT_EQ(NumberText::Shortest(1.5), "1.5");
  // Needs the float overload: widened to double, 0.1f would read 0.10000000149011612.
  EXPECT_EQ(NumberText::Shortest(0.1f), "0.1");
  EXPECT_EQ(NumberText::Shortest(100000.0), "100000");
  EXPECT_EQ(NumberText::Shortest(1e20), "1E+20");
  for (double value : {0.1 + 0.2, 1e-300, 5e-324, 1.7976931348623157e308, -123456789.123, 1e15})
    EXPECT_EQ(NumberText::Parse(NumberText::Shortest(value)), value);
}

TEST(NumberText, Parse) {
  struct Case {
    const char* text;
    std::optional<double> value;
  };
  // Empty braces stand for text that must be refused. Too small a number is accepted as 0
  // (1e-999), while too large a one is refused (1e999).
  for (auto [text, value] : std::initializer_list<Case>{
           {"12", 12},     {" +1.5 ", 1.5}, {"-.5", -0.5}, {"5.", 5},     {"1e3", 1000},
           {"1E-2", 0.01}, {"0.0", 0},      {"1e-999", 0}, {"", {}},      {".", {}},
           {"-", {}},      {"+-1", {}},     {"1,5", {}},   {"1 5", {}},   {"0x10", {}},
           {"nan", {}},    {"inf", {}},     {"1e", {}},    {"1e999", {}}, {"1.2.3", {}},
           {"--1", {}}})
    EXPECT_EQ(NumberText::Parse(text), value) << text;

  // An "e" without digits after it is no exponent, so the number ends before "em".
  EXPECT_EQ(NumberText::ParsePrefix("12.5em")->length, 4u);
  EXPECT_EQ(NumberText::ParseWhole("+42"), 42);
  // One more than INT64_MAX: refused, not wrapped round.
  EXPECT_EQ(NumberText::ParseWhole("9223372036854775808"), std::nullopt);
  EXPECT_EQ(NumberText::ParseWhole("4.2"), std::nullopt);
}

TEST(NumberText, IgnoresTheLocaleOfTheProcess) {
  // Copied, because a later setlocale may overwrite the text that the returned pointer leads to.
  std::string before = std::setlocale(LC_ALL, nullptr);
  // Not every machine has them all; without one the test still holds for the default.
  for (const char* name : {"de_DE.UTF-8", "vi_VN.UTF-8", "fr_FR.UTF-8"})
    if (std::setlocale(LC_ALL, name)) break;
  EXPECT_EQ(NumberText::Format(1.5, "0.00"), "1.50");
  EXPECT_EQ(NumberText::Parse("1.5"), 1.5);
  std::setlocale(LC_ALL, before.c_str());
}

}  // namespace
