/*
 * Turns numbers into text by pattern or in their shortest form, and reads them back, with
 * from_chars and to_chars so that the locale plays no part. For a pattern, the value becomes a
 * Decimal and the text a Pattern, and Write rounds the one and lays it out by the other. Whole
 * numbers enter through FormatWhole with sign and magnitude apart, which keeps all their digits,
 * while a double is cut to 15. Infinity and NaN must be turned away before a Decimal is made.
 * Parse is ParsePrefix plus the demand that nothing is left over.
 */
#include "engine/core/number_text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace NumberText {
namespace {

constexpr std::string_view kInfinitySign = "∞";

// A number as decimal digits: 0.DIGITS x 10^point. Zero has no digits.
struct Decimal {
  bool negative = false;
  // Twenty is the length of the largest uint64_t; a double fills 15 at most.
  char digits[20];
  int count = 0;
  // 123.45 is 12345 with point 3, 0.05 is 5 with point -1.
  int point = 0;

  // Fifteen significant digits hide the noise of binary fractions: 0.1 + 0.2 becomes the single
  // digit 3 with point 0.
  explicit Decimal(double value) : negative(std::signbit(value)) {
    char text[32];  // d.dddddddddddddde[+-]xx
    char* end =
        std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific, 14)
            .ptr;
    char* e = std::find(text, end, 'e');
    // from_chars refuses a plus sign but reads a minus, so only the plus is skipped.
    std::from_chars(e + (e[1] == '+' ? 2 : 1), end, point);
    // Scientific notation has one digit before the separator, this form has none: 1.234e+03 gets
    // point 4.
    ++point;
    digits[count++] = text[0];
    for (char* at = text + 2; at != e; ++at) digits[count++] = *at;
    DropZeros();
  }

  Decimal(bool isNegative, uint64_t magnitude) : negative(isNegative) {
    count = static_cast<int>(std::to_chars(digits, digits + sizeof digits, magnitude).ptr - digits);
    // Set before the zeros go: 1200 is kept as 12 with point 4.
    point = count;
    DropZeros();
  }

  // Rounds halves away from zero, on the decimal digits: 1.005 to two decimals has kept = 3, finds
  // the 5 there and turns 100 into 101, which is 1.01. A negative kept means the number is below a
  // tenth of the last place and becomes zero.
  void RoundTo(int decimals) {
    int kept = point + decimals;
    if (kept >= count) return;
    bool up = kept >= 0 && digits[kept] >= '5';
    count = std::max(kept, 0);
    if (up) {
      while (count > 0 && digits[count - 1] == '9') --count;
      // Nines that overflow are dropped, since missing digits read as 0. In 9.96 to one decimal
      // both kept nines go, and a 1 with point 2 remains: 10.
      if (count > 0) {
        ++digits[count - 1];
      } else {
        digits[count++] = '1';
        ++point;
      }
    }
    DropZeros();
  }

  char Digit(int place) const { return place >= 0 && place < count ? digits[place] : '0'; }

 private:
  void DropZeros() {
    while (count > 0 && digits[count - 1] == '0') --count;
    // Zero has no sign, so -0.001 with two decimals is written 0.00.
    if (count == 0) negative = false;
  }
};

struct Pattern {
  int digits = 1;  // at least, before the decimal separator
  int fewestDecimals = 0;
  int mostDecimals = 0;
  bool grouped = false;
  // Views into the pattern text, which must outlive this.
  std::string_view before, after;
};

// "$#,##0.00 each" gives before "$", one digit, grouping, two decimals and after " each". Text
// without 0 or # goes in front of the number, which is then written whole.
Pattern ReadPattern(std::string_view text) {
  Pattern pattern;
  size_t first = text.find_first_of("0#");
  if (first == text.npos) {
    pattern.before = text;
    return pattern;
  }
  pattern.before = text.substr(0, first);
  // With no 0 before the separator nothing is forced there: "#.##" writes 0.5 as ".5", and "#"
  // writes zero as empty text.
  pattern.digits = 0;
  size_t at = first;
  for (; at < text.size(); ++at) {
    if (text[at] == '0')
      ++pattern.digits;
    else if (text[at] == ',')
      pattern.grouped = true;
    else if (text[at] != '#')
      break;
  }
  // A point without a placeholder behind it is ordinary text and ends up in after.
  if (at + 1 < text.size() && text[at] == '.' && (text[at + 1] == '0' || text[at + 1] == '#')) {
    for (++at; at < text.size() && (text[at] == '0' || text[at] == '#'); ++at) {
      ++pattern.mostDecimals;
      // The last 0 decides, so "0.0#0" always shows three decimals.
      if (text[at] == '0') pattern.fewestDecimals = pattern.mostDecimals;
    }
  }
  pattern.after = text.substr(at);
  return pattern;
}

std::string Write(Decimal number, const Pattern& pattern, const Separators& separators) {
  // Has to come first, because rounding can add a digit in front: 999.9 becomes 1000.
  number.RoundTo(pattern.mostDecimals);
  std::string text;
  if (number.negative) text += '-';
  text += pattern.before;
  int whole = std::max(number.point, pattern.digits);
  // The point of a zero means nothing, so only the pattern counts.
  if (number.count == 0) whole = pattern.digits;
  for (int left = whole; left > 0; --left) {
    text += number.Digit(number.point - left);
    // Counts from the right: 1234567 gets a separator at left = 7 and left = 4, after the 1 and
    // the 4.
    if (pattern.grouped && left > 1 && left % 3 == 1) text += separators.group;
  }
  // 12.5 is 125 with point 2 and has one decimal. For 1200 the difference is -2, which the clamp
  // raises to the fewest.
  int decimals = std::clamp(number.count == 0 ? 0 : number.count - number.point,
                            pattern.fewestDecimals, pattern.mostDecimals);
  if (decimals > 0) text += separators.decimal;
  for (int i = 0; i < decimals; ++i) text += number.Digit(number.point + i);
  text += pattern.after;
  return text;
}

// "N2" and its like: a letter and a count, nothing else.
bool IsLettered(std::string_view pattern, char& letter, int& count) {
  if (pattern.empty() || std::string_view("NFDX").find(pattern[0]) == std::string_view::npos)
    return false;
  letter = pattern[0];
  count = letter == 'N' || letter == 'F' ? 2 : 1;
  if (pattern.size() == 1) return true;
  const char* end = pattern.data() + pattern.size();
  auto [read, error] = std::from_chars(pattern.data() + 1, end, count);
  return error == std::errc() && read == end && count >= 0 && count <= 99;
}

// Digits arrive lowest first and are reversed at the end; the loop pads with zeros, so 255 with
// four digits is 00FF.
std::string WriteHexadecimal(uint64_t magnitude, int digits) {
  std::string text;
  for (; magnitude > 0 || static_cast<int>(text.size()) < digits; magnitude /= 16)
    text += "0123456789ABCDEF"[magnitude % 16];
  std::reverse(text.begin(), text.end());
  return text;
}

// X does not get here: Format and FormatWhole deal with it first. D5 writes 42 as 00042.
std::string Write(const Decimal& number, std::string_view text, const Separators& separators) {
  char letter;
  int count;
  if (!IsLettered(text, letter, count)) return Write(number, ReadPattern(text), separators);
  Pattern pattern;
  if (letter == 'D')
    pattern.digits = count;
  else
    pattern.fewestDecimals = pattern.mostDecimals = count;
  pattern.grouped = letter == 'N';
  return Write(number, pattern, separators);
}

std::string NotFinite(double value) {
  if (std::isnan(value)) return "NaN";
  return (value < 0 ? "-" : "") + std::string(kInfinitySign);
}

template <class T>
std::string WriteShortest(T value) {
  if (!std::isfinite(value)) return NotFinite(static_cast<double>(value));
  if (value == 0) return std::signbit(value) ? "-0" : "0";
  char text[400];
  T size = std::abs(value);
  // Outside this range the exponent form is used: 1e15 is written 1E+15.
  if (size >= T(1e-5) && size < T(1e15))
    return {text, std::to_chars(text, text + sizeof text, value, std::chars_format::fixed).ptr};
  std::string written(
      text, std::to_chars(text, text + sizeof text, value, std::chars_format::scientific).ptr);
  written[written.find('e')] = 'E';
  return written;
}

bool IsSpace(char letter) { return letter == ' ' || (letter >= '\t' && letter <= '\r'); }
bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }

std::string_view Trimmed(std::string_view text) {
  while (!text.empty() && IsSpace(text.front())) text.remove_prefix(1);
  while (!text.empty() && IsSpace(text.back())) text.remove_suffix(1);
  return text;
}

// Whether a number that does not fit is too small rather than too large.
bool IsTiny(std::string_view number) {
  long exponent = 0;
  size_t e = number.find_first_of("eE");
  if (e != number.npos) {
    size_t sign = e + 1 + (number[e + 1] == '+');
    // An exponent too long even for a long is judged by its sign alone.
    if (std::from_chars(number.data() + sign, number.data() + number.size(), exponent).ec !=
        std::errc())
      return number[e + 1] == '-';
    number = number.substr(0, e);
  }
  size_t point = std::min(number.find('.'), number.size());
  size_t first = number.find_first_of("123456789");
  return static_cast<long>(point) - static_cast<long>(first) + exponent < 0;
}

}  // namespace

std::string Format(double value, std::string_view pattern, const Separators& separators) {
  if (!std::isfinite(value)) return NotFinite(value);
  char letter;
  int count;
  if (IsLettered(pattern, letter, count) && letter == 'X') {
    // Casting a double beyond the range of int64_t is undefined, so the value is first held within
    // 9e18.
    auto whole = static_cast<int64_t>(std::clamp(std::round(value), -9e18, 9e18));
    return Format(whole, pattern, separators);
  }
  return Write(Decimal(value), pattern, separators);
}

std::string FormatWhole(bool negative, uint64_t magnitude, std::string_view pattern,
                        const Separators& separators) {
  char letter;
  int count;
  // Negative numbers keep a minus sign and their magnitude: -255 is -FF.
  if (IsLettered(pattern, letter, count) && letter == 'X')
    return (negative ? "-" : "") + WriteHexadecimal(magnitude, count);
  return Write(Decimal(negative, magnitude), pattern, separators);
}

std::string WithDecimals(double value, int mostDecimals, const Separators& separators) {
  if (!std::isfinite(value)) return NotFinite(value);
  Pattern pattern;
  // The fewest stay at 0, so 2.5 with two decimals is written 2.5, not 2.50.
  pattern.mostDecimals = std::max(mostDecimals, 0);
  return Write(Decimal(value), pattern, separators);
}

std::string Shortest(double value) { return WriteShortest(value); }
std::string Shortest(float value) { return WriteShortest(value); }

// Reads the longest number at the start and ignores what follows. The length includes blanks and
// sign: " +12px" gives 12 and length 4.
std::optional<Prefix> ParsePrefix(std::string_view text) {
  size_t at = 0;
  auto skipDigits = [&] {
    size_t start = at;
    while (at < text.size() && IsDigit(text[at])) ++at;
    return at - start;
  };
  while (at < text.size() && IsSpace(text[at])) ++at;
  size_t start = at;
  if (at < text.size() && (text[at] == '+' || text[at] == '-')) ++at;
  // The plus is left out of the number because from_chars does not accept one.
  if (at > start && text[start] == '+') ++start;

  size_t digits = skipDigits();
  if (at < text.size() && text[at] == '.') {
    ++at;
    size_t decimals = skipDigits();
    digits += decimals;
  }
  if (digits == 0) return std::nullopt;
  if (at < text.size() && (text[at] == 'e' || text[at] == 'E')) {
    size_t end = at++;
    if (at < text.size() && (text[at] == '+' || text[at] == '-')) ++at;
    // An e without digits is not an exponent, so "12em" is read as 12 with length 2.
    if (skipDigits() == 0) at = end;
  }

  std::string_view number = text.substr(start, at - start);
  double value = 0;
  auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
  // The error does not tell too large from too small. Too large fails, too small becomes a zero
  // that keeps its sign.
  if (error == std::errc::result_out_of_range) {
    if (!IsTiny(number)) return std::nullopt;
    value = number[0] == '-' ? -0.0 : 0.0;
  }
  return Prefix{value, at};
}

std::optional<double> Parse(std::string_view text) {
  text = Trimmed(text);
  std::optional<Prefix> prefix = ParsePrefix(text);
  if (!prefix || prefix->length != text.size()) return std::nullopt;
  return prefix->value;
}

std::optional<int64_t> ParseWhole(std::string_view text) {
  text = Trimmed(text);
  // Only a plus directly before a digit is dropped; otherwise "+-5" would pass as -5.
  if (text.size() > 1 && text[0] == '+' && IsDigit(text[1])) text.remove_prefix(1);
  int64_t value;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // Fails for a rest such as the ".0" in "12.0", for empty text and for numbers beyond int64_t.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

}  // namespace NumberText
