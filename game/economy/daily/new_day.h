#pragma once

#include "engine/core/event.h"

namespace Game {

// Every midnight in UTC brings new gifts and free tries. Screens that stay open over midnight
// listen to this.
class New_Day {
 public:
  static Event<>& Begun();
  static void Tick();  // each frame
};

}  // namespace Game
