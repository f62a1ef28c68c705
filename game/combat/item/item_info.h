#pragma once

#include "engine/core/asset.h"

namespace Game {

// stand-in: what an item does in somebody's hand
class Item_Info : public Asset {
 public:
  bool IsAttackable() const { return false; }
};

}  // namespace Game
