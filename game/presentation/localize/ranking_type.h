#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// The tiers of shop goods.
enum class Ranking_Type {
  Common = 0,
  Uncommon = 10,
  Rare = 20,
  Epic = 30,
  Legendary = 40,
  Mythical = 50,
  Unique = 60,
  Ascended = 70,
};
ENUM_NAMES(Ranking_Type, Common, Uncommon, Rare, Epic, Legendary, Mythical, Unique, Ascended)

}  // namespace Game
