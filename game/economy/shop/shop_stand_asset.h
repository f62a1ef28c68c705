#pragma once

#include "game/character/item/item_asset.h"
#include "game/character/skin/character_skin_asset.h"

namespace Game {

// What a stand offers.
enum class Shop_Stand_Type { Item = 0, Skin = 1 };
ENUM_NAMES(Shop_Stand_Type, Item, Skin)

// An item or a skin on offer, and how the player gets it. Stands with the same offer share its
// countdown, and each of them advances it.
class Shop_Stand_Asset : public Asset {
 public:
  Shop_Stand_Type Type() const { return _type; }
  const Shared<Item_Asset>& Item() const { return _item; }
  const Shared<Character_Skin_Asset>& Skin() const { return _skin; }
  Unlock_Type UnlockType() const { return _unlockType; }
  int Price() const { return _price; }  // cups
  int FreeWithTimeInSeconds() const { return _freeWithTimeInSeconds; }
  float FreeElapsedTime() const { return _elapsedTime; }
  void ResetFreeTime() { _elapsedTime = 0; }

  bool IsTimed() const;  // free now and then, on loan for this minigame
  bool HasOffer() const { return _type == Shop_Stand_Type::Item ? bool(_item) : bool(_skin); }
  bool IsClaimed() const;         // the player owns it, or has it on loan from a timed stand
  bool Tick(float deltaSeconds);  // returns whether the countdown has ended and restarted

  void Describe(Fields& fields) override;

 private:
  Shop_Stand_Type _type = Shop_Stand_Type::Item;
  Shared<Item_Asset> _item;
  Shared<Character_Skin_Asset> _skin;
  Unlock_Type _unlockType = Unlock_Type::Free;
  int _price = 0;
  int _freeWithTimeInSeconds = 0;
  float _elapsedTime = 0;
};

}  // namespace Game
