#pragma once

#include "game/economy/shop/shop_types.h"

namespace Game {

// stand-in: the shops
class Factory_Shop {
 public:
  static void Show(Shop_All_Type /*tab*/) {}
};

}  // namespace Game
