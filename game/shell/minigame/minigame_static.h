#pragma once

#include "base/core/data/data_value.h"
#include "game/shell/minigame/minigame_type.h"

namespace Game {

// The minigame that is being played and what it allows.
class Minigame_Static {
 public:
  static Parlex::DataValue<Minigame_Type>& Type();
  static Parlex::DataValue<bool>& IsTrailAvailable();

  static bool IsWeaponAllowedForType(Minigame_Type type);
  static bool IsShieldReviveAllowed();
  static bool IsAnyoneStruck();  // there are enemies or obstacles that strike
  static bool ShouldAbandonHighWaypoint();
  static bool ShouldResetCheckpointOnStart() { return true; }
};

}  // namespace Game
