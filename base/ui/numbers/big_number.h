#pragma once

#include <compare>
#include <string>
#include <string_view>

// A large amount, never below zero: a mantissa from 1 up to 1000 and a power of 1000.
// Every result that would be negative is zero, and so is a division by 0; infinity becomes the
// largest finite double.
class BigNumber {
 public:
  BigNumber() = default;
  explicit BigNumber(double value) : BigNumber(value, 0) {}
  BigNumber(double mantissa, int exponent);
  static BigNumber Zero() { return {}; }
  static BigNumber FromString(std::string_view compactText);

  double Mantissa() const { return _mantissa; }
  int Exponent() const { return _exponent; }

  // An operand more than six powers of 1000 smaller changes nothing.
  BigNumber operator+(const BigNumber& other) const;
  BigNumber operator-(const BigNumber& other) const;
  BigNumber operator*(double factor) const;
  BigNumber operator/(double divisor) const;

  int CompareTo(const BigNumber& other) const;  // -1, 0 or 1
  std::weak_ordering operator<=>(const BigNumber& other) const { return CompareTo(other) <=> 0; }
  bool operator==(const BigNumber&) const = default;

  std::string ToCompactString(int decimalDigits) const;  // 1500 is "1.5K", 998.9 is "998.9"
  std::string ToString() const { return ToCompactString(2); }

 private:
  double _mantissa = 0;
  int _exponent = 0;
};

namespace PlxBigNumberExtensions {
inline BigNumber ToBigNumber(std::string_view compactText) {
  return BigNumber::FromString(compactText);
}
}  // namespace PlxBigNumberExtensions
