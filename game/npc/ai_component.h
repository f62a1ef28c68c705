#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

class AI;

// A part of an NPC. The AI only ticks AI_Attack and AI_Follow_Waypoint; others use OnUpdate.
class AI_Component : public MonoCached {
 public:
  Ref<Game::AI> AI();  // beside it or below

  void Describe(Fields& fields) override;

 private:
  Ref<Game::AI> _AI;
};

}  // namespace Game
