/*
 * Writes amounts as compact text such as 1.5K, reads them back, and does arithmetic on such texts.
 * Writing divides by 1000 until the amount is below 1000 and turns the count of divisions into a
 * unit; reading splits the text at its first letter and multiplies by the unit's power of 1000.
 * Units run through BaseUnits and then a to z, aa, ab and so on. AmountField lets the same kind of
 * text be edited as a field.
 */
#include "base/ui/numbers/utils_number.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/ui/utils/utils_math.h"
#include "engine/core/fields.h"
#include "engine/core/utf8.h"

namespace UtilsNumber {
namespace {

constexpr int kFirstExtended = static_cast<int>(BaseUnits.size());
constexpr int kNoUnit = -1;

// The largest finite double has index 102. Every index from here on gives infinity.
constexpr int kBeyondDoubles = 1000;

std::string WithUnit(double value, int decimalDigits) {
  // An infinite amount would never fall below 1000 in the loop.
  if (!std::isfinite(value)) return NumberText::WithDecimals(value, decimalDigits);
  double amount = std::abs(value);
  int index = 0;
  // Dividing step by step decides what is a full thousand; a logarithm would differ at 1e33.
  for (; amount >= 1000; amount /= 1000) ++index;
  // The sign returns only here, so -1500 is divided as 1500 and written as -1.5K.
  return NumberText::WithDecimals(std::copysign(amount, value), decimalDigits, CultureInvariant) +
         UnitOf(index);
}

bool IsAsciiLetter(char32_t sign) { return (sign | 32) >= 'a' && (sign | 32) <= 'z'; }

// Where the unit begins: at the first letter of any alphabet.
size_t FindLetter(std::string_view text) {
  for (size_t place = 0; place < text.size();) {
    size_t start = place;
    char32_t sign = Utf8::Next(text, place);
    if (sign < 0x80 ? IsAsciiLetter(sign) : Utf8::IsLetter(sign)) return start;
  }
  return text.npos;
}

// a is 0, z is 25, aa is 26.
int FromExtendedUnit(std::string_view unit) {
  int number = 0;
  for (char letter : unit) {
    if (!IsAsciiLetter(static_cast<unsigned char>(letter))) return kNoUnit;
    // Counts with digits from 1 to 26: aa is 1 * 26 + 1 = 27, less 1 at the end. The limit in each
    // step keeps a long run of letters from overflowing.
    number = std::min(number * 26 + (letter | 32) - 'a' + 1, kBeyondDoubles);
  }
  return number - 1;
}

double GetUnitMultiplier(std::string_view unit) {
  if (unit.empty()) return 1;
  if (unit.size() == 1) {
    // Base units are tried before the letter units and without regard to case, so 12m is 12M.
    for (int i = 1; i < kFirstExtended; ++i)
      if ((BaseUnits[i][0] | 32) == (unit[0] | 32)) return std::pow(1000.0, i);
  }
  int extended = FromExtendedUnit(unit);
  return extended == kNoUnit ? 1 : std::pow(1000.0, kFirstExtended + extended);
}

}  // namespace

std::string UnitOf(int index) {
  if (index < kFirstExtended) return std::string(BaseUnits[std::max(index, 0)]);
  std::string unit;
  // The reverse of FromExtendedUnit, last letter first. With 26 left it writes a, goes on with 26
  // / 26 - 1 = 0 and puts another a in front.
  for (int left = index - kFirstExtended; left >= 0; left = left / 26 - 1)
    unit.insert(unit.begin(), static_cast<char>('a' + left % 26));
  return unit;
}

std::string Format(double value, int decimalDigits) {
  // Below the limit the cast drops the fraction instead of rounding. A value that is not a number
  // fails this test and is handled in WithUnit.
  if (std::abs(value) < MinValueFormat)
    return NumberText::Format(static_cast<int64_t>(value), "0", CultureInvariant);
  return WithUnit(value, decimalDigits);
}

std::string FormatVN(double value, int decimalDigits) {
  if (std::abs(value) < MinValueFormat)
    return NumberText::WithDecimals(UtilsMath::RoundTo(value, decimalDigits), decimalDigits,
                                    CultureVN_Dot);
  return WithUnit(value, decimalDigits);
}

std::string FormatVN_CompactRounded(double value, int decimalDigits) {
  if (std::abs(value) < MinValueFormat)
    return NumberText::Format(std::nearbyint(value), "N0", CultureVN_Dot);
  return WithUnit(value, decimalDigits);
}

std::string FormatPriceVN(int value) { return NumberText::Format(value, "N0", CultureVN_Dot); }

std::string FormatWithSeparator(double value) { return FormatWithSeparator(value, 0); }

std::string FormatWithSeparator(double value, int decimalDigits) {
  std::string pattern = "N" + std::to_string(std::max(decimalDigits, 0));
  return NumberText::Format(value, pattern, CultureVN_Comma);
}

double ParseCompactNumber(std::string_view text) {
  text = Utf8::Trimmed(text);
  size_t letter = FindLetter(text);
  // An unreadable number counts as 0. For 1.5K the letter is at 3, and 1.5 * 1000 gives 1500.
  double number = NumberText::Parse(text.substr(0, letter)).value_or(0);
  // Zero stays zero with any unit, even an infinite one.
  if (number == 0 || letter == text.npos) return number;
  return number * GetUnitMultiplier(text.substr(letter));
}

float ParseCompactNumberFloat(std::string_view text) {
  return static_cast<float>(ParseCompactNumber(text));
}

// Stricter than ParseCompactNumber, which takes an unreadable number as 0 and an unknown unit as
// 1. Empty text is accepted.
static bool IsAmount(std::string_view text) {
  text = Utf8::Trimmed(text);
  // With no letter, npos would make the second substr throw; the size gives an empty unit.
  const size_t letter = std::min(FindLetter(text), text.size());
  const std::string_view number = text.substr(0, letter), unit = text.substr(letter);
  return text.empty() || (NumberText::Parse(number) && std::isfinite(ParseCompactNumber(text)) &&
                          (unit.empty() || FromExtendedUnit(unit) != kNoUnit));
}

void AmountField(Fields& fields, std::string_view name, std::string& amount) {
  struct Type : TypedField<std::string> {
    Type() : TypedField(FieldKind::Text, "amount") {}
    std::string GetText(const void* value) const override { return In(value); }
    bool SetText(void* value, std::string_view text) const override {
      if (!IsAmount(text)) return false;
      In(value) = text;
      return true;
    }
  };
  static const Type& type = *new Type;  // outlives static destructors
  fields.Visit(name, type, &amount);
}

}  // namespace UtilsNumber

namespace CompactNumberMath {

using UtilsNumber::Format;
using UtilsNumber::ParseCompactNumber;

std::string Add(std::string_view a, std::string_view b) {
  return Format(ParseCompactNumber(a) + ParseCompactNumber(b));
}

std::string Subtract(std::string_view a, std::string_view b) {
  // 0.0 comes first because std::max then also returns it when two infinities give a difference
  // that is not a number.
  return Format(std::max(0.0, ParseCompactNumber(a) - ParseCompactNumber(b)));
}

std::string Multiply(std::string_view a, float multiplier) {
  return Format(ParseCompactNumber(a) * static_cast<double>(multiplier));
}

std::string Divide(std::string_view a, float divisor) {
  if (divisor <= 0) return "0";
  return Format(ParseCompactNumber(a) / static_cast<double>(divisor));
}

bool GreaterThan(std::string_view a, std::string_view b) {
  // Compares values, not characters: 1.5K is greater than 999.
  return ParseCompactNumber(a) > ParseCompactNumber(b);
}

}  // namespace CompactNumberMath
