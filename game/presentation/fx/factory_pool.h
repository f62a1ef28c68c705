#pragma once

#include "base/core/pool/pool_prefab.h"

namespace Game {

// stand-in: the list of pooled effects
class Factory_Pool {
 public:
  static Shared<Parlex::PoolPrefabConfig> FxShield() { return {}; }
};

}  // namespace Game
