/*
 * Does arithmetic on amounts beyond the range of double by keeping a mantissa and a power of 1000
 * apart. The operators compute a raw mantissa and pass it to the constructor, which brings it back
 * to the range from 1 up to 1000 and turns unusable values into zero.
 */
#include "base/ui/numbers/big_number.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <stdexcept>

#include "base/ui/numbers/utils_number.h"

namespace {

// Seven powers apart, the smaller amount is less than 1e-18 of the larger, too little to alter a
// double.
constexpr int64_t kNegligible = 6;

double Pow1000(int64_t exponent) {
  double power = 1;
  for (; exponent > 0; --exponent) power *= 1000;
  return power;
}

}  // namespace

BigNumber::BigNumber(double mantissa, int exponent) {
  // Written with a negation so that a mantissa that is not a number also ends as zero.
  if (!(mantissa > 0)) return;
  // An infinite mantissa would never leave the first loop.
  mantissa = std::min(mantissa, std::numeric_limits<double>::max());
  int64_t power = exponent;
  for (; mantissa >= 1000; mantissa /= 1000) ++power;
  for (; mantissa < 1; mantissa *= 1000) --power;
  if (power < INT32_MIN) return;
  _mantissa = mantissa;
  _exponent = static_cast<int>(std::min<int64_t>(power, INT32_MAX));
}

BigNumber BigNumber::FromString(std::string_view compactText) {
  return BigNumber(UtilsNumber::ParseCompactNumber(compactText));
}

BigNumber BigNumber::operator+(const BigNumber& other) const {
  // Zero has exponent 0 and would otherwise pass for the larger operand next to an exponent of -7,
  // losing the other one.
  if (_mantissa == 0) return other;
  if (other._mantissa == 0) return *this;
  const BigNumber& big = _exponent >= other._exponent ? *this : other;
  const BigNumber& small = _exponent >= other._exponent ? other : *this;
  int64_t apart = int64_t{big._exponent} - small._exponent;
  if (apart > kNegligible) return big;
  return {big._mantissa + small._mantissa / Pow1000(apart), big._exponent};
}

BigNumber BigNumber::operator-(const BigNumber& other) const {
  if (*this <= other) return {};
  int64_t apart = int64_t{_exponent} - other._exponent;
  if (other._mantissa == 0 || apart > kNegligible) return *this;
  return {_mantissa - other._mantissa / Pow1000(apart), _exponent};
}

BigNumber BigNumber::operator*(double factor) const { return {_mantissa * factor, _exponent}; }

BigNumber BigNumber::operator/(double divisor) const {
  if (!(divisor > 0)) return {};
  return {_mantissa / divisor, _exponent};
}

int BigNumber::CompareTo(const BigNumber& other) const {
  auto order = [](auto a, auto b) { return (a > b) - (a < b); };
  // Zero's exponent would place it above 0.5, which is 500 with exponent -1, so here the mantissas
  // decide.
  if (_mantissa == 0 || other._mantissa == 0 || _exponent == other._exponent)
    return order(_mantissa, other._mantissa);
  return order(_exponent, other._exponent);
}

// Negative exponents are held at -110, where Pow1000 is already infinite and the quotient 0;
// without that limit its loop could run about two billion times.
std::string BigNumber::ToCompactString(int decimalDigits) const {
  if (decimalDigits < 0) throw std::out_of_range("a count of decimals can't be negative");
  // There is no unit for thousandths, so small amounts are written as they are.
  if (_exponent < 0)
    return NumberText::WithDecimals(_mantissa / Pow1000(-int64_t{std::max(_exponent, -110)}),
                                    decimalDigits);
  return NumberText::WithDecimals(_mantissa, decimalDigits) + UtilsNumber::UnitOf(_exponent);
}
