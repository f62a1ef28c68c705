#pragma once

#include <string>

namespace Game {

// Amounts in short, with their units in the player's language.
class Factory_Localize_Number {
 public:
  static std::string CompactRounded(double value, int decimals);
  static std::string Format(double value, int decimals);
};

}  // namespace Game
