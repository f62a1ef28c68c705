#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/asset.h"
#include "game/economy/shop/shop_types.h"

namespace Game {

class Character;
class Character_Skin_Asset;
class Gacha_Box_Stand;
class Item_Asset;
class Shop_Boost_Item_Data;
class Shop_Stand_Asset;

// What a box has given. Times in seconds.
struct Event_Gacha_Box_Information : Parlex::IEvent {
  const Shared<Item_Asset> config;
  const bool isDuplicate;
  const float duration;
  const float delay;
};

struct Event_Gacha_Box_Stand_Selected : Parlex::IEvent {
  const Ref<Gacha_Box_Stand> stand;
  const Ref<Character> character;
};

struct Event_Shop_All_TabSelected : Parlex::IEvent {
  const Shop_All_Type type;
};

// The player has put on or taken off a boost.
struct Event_Shop_Boost_Equipped : Parlex::IEvent {};

struct Event_Shop_Boost_Item_Purchased : Parlex::IEvent {
  const Shop_Boost_Item_Data* ordered;
};

// The boost stand has new offers.
struct Event_Shop_Boost_Restocked : Parlex::IEvent {};

struct Event_Shop_Boost_Tab_Selected : Parlex::IEvent {
  const Shop_Boost_Tab_Type tabType;
};

struct Event_Shop_Skin_Item_Selected : Parlex::IEvent {
  const Shared<Character_Skin_Asset> config;
};

// A stand's free offer has run out.
struct Event_Shop_Stand_Timeup : Parlex::IEvent {
  const Shared<Shop_Stand_Asset> config;
};

}  // namespace Game
