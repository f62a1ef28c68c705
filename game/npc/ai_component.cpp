/*
 * Finds the part's AI on first use, then keeps it for later calls.
 */
#include "game/npc/ai_component.h"

#include "game/npc/ai.h"

namespace Game {

void AI_Component::Describe(Fields& fields) { fields("_AI", _AI); }

Ref<Game::AI> AI_Component::AI() {
  if (!_AI && IsAlive()) _AI = GetInChildren<Game::AI>(true);
  return _AI;
}

}  // namespace Game
