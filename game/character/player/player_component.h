#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

class Player;

// A part of the player.
class Player_Component : public MonoCached {
 public:
  Ref<Game::Player> Player();

 private:
  Ref<Game::Player> _player;
};

}  // namespace Game
