#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// What things cost and rewards are paid in.
enum class Currency_Type {
  Money = 0,
  Gem = 10,
  Cup = 20,
  Ads = 999,
  Free = 8888,
};
ENUM_NAMES(Currency_Type, Money, Gem, Cup, Ads, Free)

// How flying currency leaves its start.
enum class Currency_Spread_Mode {
  Position = 0,
  Preset = 1,
  SpreadOut = 2,
};
ENUM_NAMES(Currency_Spread_Mode, Position, Preset, SpreadOut)

}  // namespace Game
