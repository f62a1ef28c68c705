#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// What happens to an index outside the list: it is clamped, or wraps around.
enum class GetMode {
  Clamp = 0,
  Loop = 1,
};
ENUM_NAMES(GetMode, Clamp, Loop)

}  // namespace Game
