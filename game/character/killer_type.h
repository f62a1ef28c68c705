#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// What killed a character.
enum class Killer_Type {
  Obstacle = 0,
  Enemy = 1,
  Boss = 2,
  Other = 3,
  Fall = 4,  // the only one that also kills behind a popup
  ObstacleBypassImmortal = 101,
};
ENUM_NAMES(Killer_Type, Obstacle, Enemy, Boss, Other, Fall, ObstacleBypassImmortal)

}  // namespace Game
