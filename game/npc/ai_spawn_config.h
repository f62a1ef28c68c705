#pragma once

#include "engine/core/fields.h"
#include "game/npc/ai_types.h"

namespace Game {

// How many NPCs of which kind a minigame has, for weak, middling and strong devices.
class AI_Spawn_Config {
 public:
  struct Group {
    AI_Type type = AI_Type::None;
    int count = 0;
    void Describe(Fields& fields);
  };
  using Groups = std::vector<Group>;  // in the order of their arrival

  const Groups& Get() const;  // for this device
  void Describe(Fields& fields);

 private:
  Groups _low, _middle, _high;
};

}  // namespace Game
