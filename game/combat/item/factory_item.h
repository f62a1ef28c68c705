#pragma once

#include "game/combat/item/item_asset.h"

namespace Game {

// stand-in: the list of all items
class Factory_Item {
 public:
  static Shared<Item_Asset> Get(Item_Type) { return {}; }
  static Shared<Item_Asset> GetEquippedBuff() { return {}; }
};

}  // namespace Game
