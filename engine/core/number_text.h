#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Writes and reads all decimal numbers. The process's locale has no effect.
namespace NumberText {

struct Separators {
  std::string_view decimal = ".";
  std::string_view group = ",";
};

// Rounds half away from zero on the 15 significant digits of a number, so 1.005 with two
// decimals is 1.01. Infinity is written ∞. Patterns:
//   "0" "00" "0.00"  at least so many digits, exactly so many decimals
//   "0.##"           at most so many decimals
//   "#,##0"          with group separators
//   "N2" "F2"        so many decimals, with and without group separators
//   "D2"             a whole number with at least so many digits
//   "X2"             the same in upper-case hexadecimal
// Other characters before and after the digits are copied: "0.0s".
std::string Format(double value, std::string_view pattern, const Separators& separators = {});

// Whole numbers are written exactly, whatever their size.
std::string FormatWhole(bool negative, uint64_t magnitude, std::string_view pattern,
                        const Separators& separators = {});
template <std::integral T>
std::string Format(T value, std::string_view pattern, const Separators& separators = {}) {
  uint64_t magnitude = static_cast<uint64_t>(value);
  return FormatWhole(value < 0, value < 0 ? 0 - magnitude : magnitude, pattern, separators);
}

// At most so many decimals, without group separators: "1.5". With mostDecimals below 1 the result
// is a whole number.
std::string WithDecimals(double value, int mostDecimals, const Separators& separators = {});

// The shortest text that reads back as the same finite number: "1.5", "250", "1E+20".
std::string Shortest(double value);
std::string Shortest(float value);

// The whole text as a number: sign, decimal point, exponent, white space around it. No group
// separators. None when it is anything else or too large; words like "nan" are no numbers.
std::optional<double> Parse(std::string_view text);
std::optional<int64_t> ParseWhole(std::string_view text);

// The number that a text begins with, and how many characters it takes.
struct Prefix {
  double value;
  size_t length;
};
std::optional<Prefix> ParsePrefix(std::string_view text);

}  // namespace NumberText
