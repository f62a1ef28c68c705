#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/asset.h"
#include "engine/core/maths.h"
#include "game/economy/shop/shop_types.h"
#include "game/shell/save/currency_type.h"

namespace Game {

class Character;
class Character_Skin_Asset;
class Gacha_Box_Asset;
class Gacha_Box_Stand;
class Item_Asset;
class Shop_Boost_Item_Data;
class Shop_Stand_Asset;

// Currency flies from a place to the bars.
struct Event_Currency_Spread_Start : Parlex::IEvent {
  const Currency_Type type;
  const double amount;
  const Vec3 startPosition;
  const bool useBackground;
  const int renderCount;
  const Currency_Spread_Mode mode;
  const bool startIsWorldPos;
  const float itemScale;
};

// Posted without an object.
struct Event_Currency_Spread_End : Parlex::IEvent {};

struct Event_Gacha_Box_Open : Parlex::IEvent {
  const Shared<Gacha_Box_Asset> config;
};

// Posted without an object.
struct Event_Gacha_Box_Open_End : Parlex::IEvent {};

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

// Posted without an object.
struct Event_Shop_Boost_Equipped : Parlex::IEvent {};

struct Event_Shop_Boost_Item_Purchased : Parlex::IEvent {
  const Shop_Boost_Item_Data* ordered;
};

// Posted as an empty object.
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
