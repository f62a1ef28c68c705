#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// How rarely an item drops.
enum class Rarity_Type {
  Common = 0,
  Uncommon = 1,
  Rare = 2,
  Epic = 3,
  Legendary = 4,
  Mythic = 5,
};
ENUM_NAMES(Rarity_Type, Common, Uncommon, Rare, Epic, Legendary, Mythic)

}  // namespace Game
