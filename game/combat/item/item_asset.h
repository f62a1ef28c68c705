#pragma once

#include "game/combat/item/item_info.h"
#include "game/combat/item/item_type.h"

namespace Game {

// stand-in: items that can be owned
class Item_Asset : public Asset {
 public:
  Item_Type Type() const { return Item_Type::None; }
  bool IsUnlocked() const { return false; }
  bool IsActived() const { return _isActived; }
  void SetActived(bool on) { _isActived = on; }
  Shared<Item_Info> BaseInfo() const { return {}; }

 private:
  bool _isActived = false;  // in use, for items with a mode of their own
};

}  // namespace Game
