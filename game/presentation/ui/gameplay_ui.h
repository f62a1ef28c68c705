#pragma once

#include "engine/core/run_static.h"

namespace Game {

// stand-in: the interface that the minigames share
class Gameplay_UI {
 public:
  static bool ForceHide() { return *s_forceHide; }
  static void SetForceHide(bool on) { *s_forceHide = on; }

 private:
  static inline RunStatic<bool> s_forceHide;
};

}  // namespace Game
