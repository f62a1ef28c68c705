#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

class AI;

// A part of an NPC. Parts that need an update in each frame are ticked by the AI.
class AI_Component : public MonoCached {
 public:
  Ref<Game::AI> AI();  // beside it or below

  void Describe(Fields& fields) override;

 private:
  Ref<Game::AI> _AI;
};

}  // namespace Game
