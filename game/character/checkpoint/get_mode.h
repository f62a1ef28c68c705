#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// What becomes of an index outside the list: held at its ends, or counted round.
enum class GetMode {
  Clamp = 0,
  Loop = 1,
};
ENUM_NAMES(GetMode, Clamp, Loop)

}  // namespace Game
