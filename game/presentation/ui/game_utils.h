#pragma once

#include <string>

namespace Game {

// Amounts and times as the interface writes them, the same in every language. Never below 0.
class GameUtils {
 public:
  static std::string FormatMoney(double value);  // 1,234.50
  static std::string FormatMoney(float value) { return FormatMoney(static_cast<double>(value)); }
  static std::string FormatMoney(int value);     // 1,234
  static std::string FormatTime(float seconds);  // 02:05; minutes go on beyond 99
};

}  // namespace Game
