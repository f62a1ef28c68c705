#pragma once

#include <string>

#include "base/ui/numbers/utils_number.h"

namespace Game {

// Amounts in short, with their units in the player's language: 1.5K, 12M.
class Factory_Localize_Number {
 public:
  static constexpr auto BaseUnits = UtilsNumber::BaseUnits;
  // From here on the units are letters without a text of their own: 1a, 1b.
  static constexpr double EXTENDED_SUFFIX_MIN_VALUE = 1e15;

  // Below 1000 a whole number, ties to even.
  static std::string CompactRounded(double value, int decimalDigits);
  static std::string Format(double value, int decimalDigits);     // as UtilsNumber writes it
  static std::string CompactVN(double value, int decimalDigits);  // below 999 with decimals too

  static std::string FormatCompactRounded(double value, int decimalDigits);  // in plain letters
  static std::string LocalizeUnit(const std::string& compact, double value);
  static std::string LocalizeUnit(const std::string& compact);  // only a single letter at the end
  static double PowThousand(int times);
};

}  // namespace Game
