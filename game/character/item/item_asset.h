#pragma once

#include "game/character/item/data_item.h"
#include "game/character/item/item_info.h"

namespace Game {

// An item that can be owned, lent and held.
class Item_Asset : public Asset {
 public:
  std::string ID() const { return _info ? _info->Name() : ""; }
  Item_Type Type() const { return _info ? _info->Type() : Item_Type::None; }
  Item_Class Class() const { return _info ? _info->Class() : Item_Class::Battle; }
  Shared<Sprite> Thumbnail() const { return _info ? _info->Thumbnail() : nullptr; }
  Ref<SceneObject> Prefab() const { return _info ? _info->Prefab() : nullptr; }
  Shared<Item_Asset> SubItem() const;
  Shared<Item_Info> BaseInfo() const;           // its own, else that of its sub item
  Shared<Item_Info_Weapon> WeaponInfo() const;  // likewise; none if neither is a weapon

  Item_Data& Data() const;
  bool IsUnlocked() const { return IsPermanentUnlocked() || IsUnlockedThisSession(); }
  bool IsPermanentUnlocked() const { return Data().isUnlocked; }
  bool IsUnlockedThisSession() const { return Data().isUnlockThisSession; }
  void Unlock();              // for good
  void UnlockThisMinigame();  // lent: until the life or the minigame ends
  void UnlockByStandShop(Unlock_Type type) { _lastUnlockType = type; }
  void Lock();
  void UpdatePerLives();    // call when a life has ended
  void UpdatePerSession();  // call when a minigame has ended

  bool IsEquipped() const;
  void Equip();
  void Unequip();
  void UnlockAndEquip();
  void UnlockAndEquipThisMinigame();

  Unlock_Type LastUnlockType() const { return _lastUnlockType; }
  bool IsActived() const { return _isActived; }  // true while the carpet flies
  void SetActived(bool on) { _isActived = on; }

  void Describe(Fields& fields) override { fields("_info", _info); }

 private:
  void TakeUp();  // also when the figure can't hold it
  Parlex::DataValue<std::string>& Slot() const;

  Owned<Item_Info> _info;
  Unlock_Type _lastUnlockType = Unlock_Type::Free;
  bool _isActived = false;
};

}  // namespace Game
