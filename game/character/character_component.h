#pragma once

#include "base/core/components/mono_cached.h"
#include "game/character/i_character_event_source.h"

namespace Game {

class Character;

// A part of a character. Parts that need an update in each frame listen to EventTick.
class Character_Component : public MonoCached {
 public:
  Ref<Game::Character> Character();
  bool IsPlayer();

 private:
  Ref<Game::Character> _character;
  Ref<ICharacterEventSource> _characterEventSource;
};

}  // namespace Game
