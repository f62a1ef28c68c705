#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// Status effects on a character.
enum class Effect_Type {
  None = 0,
  Burning = 1,
  Freeze = 2,
  Poison = 3,
};
ENUM_NAMES(Effect_Type, None, Burning, Freeze, Poison)

}  // namespace Game
