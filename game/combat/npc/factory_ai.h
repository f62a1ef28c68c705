#pragma once

namespace Game {

// stand-in: how NPCs think and fight
class Factory_AI {
 public:
  static float AIProbAttackPlayer() { return 0.5f; }
};

}  // namespace Game
