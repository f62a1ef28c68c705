#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// The games that the hub leads to.
enum class Minigame_Type {
  Zoomtile = 0,
  SnakeTower = 1,
  CamoTower = 2,
  EasyObby = 11,
  MonsterTower = 101,
  PaintKeyboard = 201,
};
ENUM_NAMES(Minigame_Type, Zoomtile, SnakeTower, CamoTower, EasyObby, MonsterTower, PaintKeyboard)

}  // namespace Game
