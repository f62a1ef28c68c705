#pragma once

#include "game/character/character_component.h"
#include "game/combat/effect_type.h"

namespace Game {

// stand-in: fire, ice and poison on a character
class Character_Effect : public Character_Component {
 public:
  bool IsEffectActive(Effect_Type) const { return false; }
  void AddEffect(Effect_Type) {}
};

}  // namespace Game
