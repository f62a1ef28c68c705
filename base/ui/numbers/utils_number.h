#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/core/number_text.h"

class Fields;

// Amounts in compact notation: a decimal number and a unit of powers of 1000. The units are
// K, M, B, T, then a to z, aa, ab and so on: 250, 1.5K, 12M, 3aa.
// Prices and rewards are authored in it. Safe to call from any thread.
namespace UtilsNumber {

constexpr double MinValueFormat = 999;  // smaller amounts are written without a unit
constexpr std::array<std::string_view, 5> BaseUnits = {"", "K", "M", "B", "T"};

constexpr NumberText::Separators CultureInvariant = {".", ","};
constexpr NumberText::Separators CultureVN_Dot = {".", "."};
constexpr NumberText::Separators CultureVN_Comma = {",", "."};

// Below 999 the whole part alone: 998.9 is "998". From there on with a unit: 1234 is "1.23K".
// Rounding comes last, so 999999 is "1000K".
std::string Format(double value, int decimalDigits = 2);

// Writes decimals below 999, too; there it uses at most 15.
std::string FormatVN(double value, int decimalDigits);
// Below 999 rounded to a whole number, ties to even.
std::string FormatVN_CompactRounded(double value, int decimalDigits);

std::string FormatPriceVN(int value);  // 1.234.567
std::string FormatWithSeparator(double value);
std::string FormatWithSeparator(double value, int decimalDigits);  // 1.234,50

// Never fails: what can't be read is 0, an unknown unit counts as 1. The single letters b, k, m
// and t always are the base units, so a text that Format wrote for 1e18, 1e45, 1e51 or 1e72 reads
// back smaller. Keep amounts as numbers, not as texts.
double ParseCompactNumber(std::string_view text);
float ParseCompactNumberFloat(std::string_view text);

// For Describe: a text in compact notation, or an empty one. If a file has anything else there,
// such as "1,500", the field keeps its value and the log names it.
void AmountField(Fields& fields, std::string_view name, std::string& amount);

// The unit for 1000 to the power of an index.
std::string UnitOf(int index);

}  // namespace UtilsNumber

// Arithmetic on texts in compact notation.
namespace CompactNumberMath {

std::string Add(std::string_view a, std::string_view b);
std::string Subtract(std::string_view a, std::string_view b);  // never below 0
std::string Multiply(std::string_view a, float multiplier);
std::string Divide(std::string_view a, float divisor);  // by 0 or less: "0"
bool GreaterThan(std::string_view a, std::string_view b);

}  // namespace CompactNumberMath
