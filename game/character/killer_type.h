#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// What killed a character.
enum class Killer_Type {
  Obstacle = 0,
  Enemy = 1,
  Boss = 2,
  Other = 3,
  ObstacleBypassImmortal = 101,
};
ENUM_NAMES(Killer_Type, Obstacle, Enemy, Boss, Other, ObstacleBypassImmortal)

}  // namespace Game
