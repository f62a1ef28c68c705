#pragma once

#include <map>

#include "engine/core/fields.h"
#include "game/npc/ai_types.h"

namespace Game {

// How many NPCs of which kind a minigame has, for weak, middling and strong devices.
class AI_Spawn_Config {
 public:
  using Counts = std::map<AI_Type, int>;

  const Counts& Get() const;  // for this device
  void Describe(Fields& fields);

 private:
  Counts _low, _middle, _high;
};

}  // namespace Game
