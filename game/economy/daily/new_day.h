#pragma once

#include "engine/core/event.h"

namespace Game {

// Each midnight in UTC brings gifts and free tries anew. What stays on the screen over one hears it
// here.
class New_Day {
 public:
  static Event<>& Begun();
  static void Tick();  // each frame
};

}  // namespace Game
