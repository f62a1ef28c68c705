#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

// stand-in: clouds and sparks round a character
class Character_Fx : public MonoCached {
 public:
  void PlayFxDead() {}
  void PlayFxHeroLanding() {}
  bool PlayFxLevelUp() { return false; }  // whether it has one of its own
};

}  // namespace Game
