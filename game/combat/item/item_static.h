#pragma once

#include "base/core/data/data_value.h"
#include "engine/core/run_static.h"
#include "game/combat/item/item_info.h"

namespace Game {

// What the minigame at hand allows of items.
class Item_Static {
 public:
  static Parlex::DataValue<bool>& IsItemAvailable() { return *s_isItemAvailable; }
  static Parlex::DataValue<bool>& IsRollingAllowed() { return *s_isRollingAllowed; }
  static Shared<Item_Info> GetEquippableItem() { return {}; }  // stand-in: owned items

 private:
  static Parlex::DataValue<bool> On() { return Parlex::DataValue<bool>(true); }
  static inline RunStatic<Parlex::DataValue<bool>> s_isItemAvailable{&On}, s_isRollingAllowed{&On};
};

}  // namespace Game
