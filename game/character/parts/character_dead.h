#pragma once

#include "game/character/character_component.h"

namespace Game {

// Takes the player's figure away from death to revive.
class Character_Dead : public Character_Component {
 public:
  void OnStart() override;

 private:
  void OnDead();
  void OnBack();
};

}  // namespace Game
