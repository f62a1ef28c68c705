#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// The tabs of the shop hub.
enum class Shop_All_Type {
  Cup = 0,
  Trail = 10,
  Sound = 20,
  Skin = 30,
};
ENUM_NAMES(Shop_All_Type, Cup, Trail, Sound, Skin)

// The tabs of the boost shop.
enum class Shop_Boost_Tab_Type {
  Shop = 0,
  Item = 1,
};
ENUM_NAMES(Shop_Boost_Tab_Type, Shop, Item)

}  // namespace Game
