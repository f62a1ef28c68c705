#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/maths.h"

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };
ENUM_NAMES(TouchPhase, Began, Moved, Stationary, Ended, Canceled)

// One finger on the screen, as it is in this frame.
struct Touch {
  int finger = 0;       // stays the same from its landing to its lifting
  Vec2 position{0, 0};  // pixels from the bottom left
  Vec2 movement{0, 0};  // since the last frame
  TouchPhase phase = TouchPhase::Stationary;
  // Made from the mouse or its wheel. Code that also reads the mouse should ignore it.
  bool isMouse = false;
};
