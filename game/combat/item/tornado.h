#pragma once

#include "engine/scene/component.h"

namespace Game {

class Character;

// stand-in: a vortex that catches and throws characters
class Tornado : public Component {
 public:
  const Ref<Game::Character>& Character() const { return _character; }  // whom it never catches
  void SetOwner(const Ref<Game::Character>& owner) { _character = owner; }

 private:
  Ref<Game::Character> _character;
};

}  // namespace Game
