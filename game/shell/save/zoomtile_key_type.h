#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// The key sounds; saves keep these numbers.
enum class ZTL_Key_Type {
  Creamy = 0,
  Chocolate = 1,
  Candy = 2,
  Clacky = 3,
  Premium = 101,
  Water = 102,
  Bubble = 103,
  Christmas = 104,
  Lava = 105,
  Honey = 106,
  Slime = 107,
  Snow = 108,
};
ENUM_NAMES(ZTL_Key_Type, Creamy, Chocolate, Candy, Clacky, Premium, Water, Bubble, Christmas, Lava,
           Honey, Slime, Snow)

// Which of its clicks a key sound plays next.
enum class ZTL_Key_SfxMode {
  Random = 0,
  Sequence = 1,
};
ENUM_NAMES(ZTL_Key_SfxMode, Random, Sequence)

}  // namespace Game
