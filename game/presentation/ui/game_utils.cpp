/*
 * Negative input is clamped to zero before the shared number formatter writes it, so no amount or
 * time carries a minus sign.
 */
#include "game/presentation/ui/game_utils.h"

#include <algorithm>
#include <cmath>

#include "engine/core/number_text.h"

namespace Game {

std::string GameUtils::FormatMoney(double value) {
  return NumberText::Format(std::max(0.0, value), "N2");
}

std::string GameUtils::FormatMoney(int value) {
  return NumberText::Format(std::max(0, value), "N0");
}

// 125.9 seconds is floored to 125, then split into 2 and 5.
std::string GameUtils::FormatTime(float seconds) {
  double left = std::floor(static_cast<double>(std::max(0.0f, seconds)));
  return NumberText::Format(std::floor(left / 60), "00") + ":" +
         NumberText::Format(std::fmod(left, 60), "00");
}

}  // namespace Game
