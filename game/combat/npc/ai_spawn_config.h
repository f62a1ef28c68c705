#pragma once

#include "engine/core/fields.h"

namespace Game {

// stand-in: how many NPCs a minigame has
struct AI_Spawn_Config {
  void Describe(Fields&) {}
};

}  // namespace Game
