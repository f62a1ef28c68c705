#pragma once

#include "base/core/components/mono_cached.h"
#include "game/character/i_character_event_source.h"

namespace Game {

class Character;

// A part of a character. For work in each frame, parts override OnUpdate or listen to EventTick,
// which the character raises earlier in the frame, also for parts that are switched off.
class Character_Component : public MonoCached {
 public:
  Ref<Game::Character> Character();
  bool IsPlayer();

 private:
  Ref<Game::Character> _character;
  Ref<ICharacterEventSource> _characterEventSource;
};

}  // namespace Game
