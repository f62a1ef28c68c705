/*
 * Checks the text forms of amounts in both directions. Tables pair a number with its text for
 * writing and a text with its number for reading, and a loop over the units takes each to text and
 * back. AmountField is tested through a real JSON read, because its effect shows only in the field
 * and in the reported problems.
 */
#include "base/ui/numbers/utils_number.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/core/json_fields.h"

namespace {

constexpr double kInfinity = std::numeric_limits<double>::infinity();

TEST(UtilsNumber, Format) {
  struct Case {
    double value;
    int decimals;
    const char* text;
  };
  // The unit follows from the power of 1000, with a at index 5. 1e93 is index 31, 26 places after
  // a, so aa. The largest double is 179.77 times 1000 to the 102nd, 97 places after a, so ct.
  for (auto [value, decimals, text] : std::initializer_list<Case>{
           {0, 2, "0"},
           {998.9, 2, "998"},
           {-0.7, 2, "0"},
           {999, 2, "999"},
           {999.5, 2, "999.5"},
           {999.999, 2, "1000"},
           {1005, 2, "1.01K"},  // a tie in decimal notation, below it in binary
           {1234, 2, "1.23K"},
           {-1500, 2, "-1.5K"},
           {1500, 0, "2K"},
           {1500, -3, "2K"},
           {123456789, 2, "123.46M"},
           {999999, 2, "1000K"},
           {1e12, 2, "1T"},
           {1e15, 2, "1a"},
           {1e33, 2, "1000f"},
           {1e93, 2, "1aa"},
           {std::numeric_limits<double>::max(), 2, "179.77ct"},
           {kInfinity, 2, "∞"},
           {-kInfinity, 2, "-∞"},
           {std::nan(""), 2, "NaN"}})
    EXPECT_EQ(UtilsNumber::Format(value, decimals), text) << value;
}

TEST(UtilsNumber, VietnameseForms) {
  EXPECT_EQ(UtilsNumber::FormatVN(12.345, 1), "12.3");
  // 0.125 is exact in binary, so this is a true tie, and it goes to the even digit.
  EXPECT_EQ(UtilsNumber::FormatVN(0.125, 2), "0.12");
  EXPECT_EQ(UtilsNumber::FormatVN(1500, 1), "1.5K");
  // The limit of 15 decimals holds only below 999: 1 with 16 throws, while 1500 with 16 gets its
  // unit.
  EXPECT_THROW(UtilsNumber::FormatVN(1, 16), std::out_of_range);
  EXPECT_EQ(UtilsNumber::FormatVN(1500, 16), "1.5K");
  EXPECT_EQ(UtilsNumber::FormatVN(kInfinity, 2), "∞");

  EXPECT_EQ(UtilsNumber::FormatVN_CompactRounded(2.5, 2), "2");
  EXPECT_EQ(UtilsNumber::FormatVN_CompactRounded(3.5, 2), "4");
  EXPECT_EQ(UtilsNumber::FormatVN_CompactRounded(-998.6, 2), "-999");
  EXPECT_EQ(UtilsNumber::FormatVN_CompactRounded(-kInfinity, 2), "-∞");

  EXPECT_EQ(UtilsNumber::FormatPriceVN(1234567), "1.234.567");
  EXPECT_EQ(UtilsNumber::FormatWithSeparator(1234567.6), "1.234.568");
  EXPECT_EQ(UtilsNumber::FormatWithSeparator(1234.5, 2), "1.234,50");
}

TEST(UtilsNumber, Parse) {
  struct Case {
    const char* text;
    double value;
  };
  // 3aa is 3 times 1000 to the 31st, and 2q is 2 times 1000 to the 21st. The unit zz is too large
  // for a double and gives infinity, but 0zz must stay 0 although 0 times infinity is NaN.
  for (auto [text, value] :
       std::initializer_list<Case>{{"250", 250},
                                   {" 1.5 k ", 1500},
                                   {"\xC2\xA0 1.5K", 1500},  // a no-break space
                                   {"-2M", -2e6},
                                   {"3aa", 3e93},
                                   {"3AA", 3e93},
                                   {"2q", 2e63},
                                   {"1b", 1e9},
                                   {"1000a", 1e18},
                                   {"12xy9", 12},
                                   {"1e3", 1},
                                   {"7é", 7},
                                   {"K", 0},
                                   {"abc", 0},
                                   {"1,5K", 0},
                                   {"1,5", 0},
                                   {"", 0},
                                   {"   ", 0},
                                   {"1zz", kInfinity},
                                   {"1zzzzzzzzzzzzzzzzzz", kInfinity},
                                   {"0zz", 0}})
    EXPECT_DOUBLE_EQ(UtilsNumber::ParseCompactNumber(text), value) << text;
}

TEST(UtilsNumber, AFileThatHasNoAmountInItsPlaceIsReported) {
  auto isTaken = [](const std::string& text) {
    std::string price = "5";
    const auto problems = JsonFields::ReadText(
        R"({"price": ")" + text + "\"}",
        [&price](Fields& fields) { UtilsNumber::AmountField(fields, "price", price); },
        JsonFields::Unknown::Report);
    // A refused text leaves the earlier 5 in place; an accepted one is stored as written, spaces
    // included.
    EXPECT_EQ(price, problems.empty() ? text : "5");
    return problems.empty();
  };
  for (const char* text : {"", "0", "250", " 1.5 k ", "3aa"}) EXPECT_TRUE(isTaken(text)) << text;
  // The field is stricter than the parser, which reads 12xy9 as 12 and 1e3 as 1.
  for (const char* text : {"1,500", "1 500", "much", "K", "5 cups", "1e3", "12xy9"})
    EXPECT_FALSE(isTaken(text)) << text;
}

TEST(UtilsNumber, EveryOtherUnitReadsBack) {
  double value = 1;
  // 1000 to the 102nd is 1e306, the last power of 1000 that fits in a double.
  for (int index = 0; index <= 102; ++index, value *= 1000) {
    std::string unit = UtilsNumber::UnitOf(index);
    if (unit == "b" || unit == "k" || unit == "m" || unit == "t") continue;
    double read = UtilsNumber::ParseCompactNumber("1" + unit);
    // Compared as a ratio, since the values span 306 orders of magnitude and repeated
    // multiplication adds small errors.
    EXPECT_NEAR(read / value, 1, 1e-12) << unit;
  }
  // One and two letters give 26 + 676 = 702 names, so zz is the 702nd and aaa comes next.
  EXPECT_EQ(UtilsNumber::UnitOf(5 + 701), "zz");
  EXPECT_EQ(UtilsNumber::UnitOf(5 + 702), "aaa");
}

TEST(CompactNumberMath, CalculatesOnTexts) {
  // The unit follows the result: 500 and 600 make 1100, written 1.1K, and 1M divided by 4 drops to
  // 250K.
  EXPECT_EQ(CompactNumberMath::Add("500", "600"), "1.1K");
  EXPECT_EQ(CompactNumberMath::Subtract("1K", "2K"), "0");
  EXPECT_EQ(CompactNumberMath::Multiply("1.5K", 2), "3K");
  EXPECT_EQ(CompactNumberMath::Divide("1K", 0), "0");
  EXPECT_EQ(CompactNumberMath::Divide("1M", 4), "250K");
  EXPECT_TRUE(CompactNumberMath::GreaterThan("1.5K", "999"));
}

}  // namespace
