/*
 * Keeps track of which items are owned, lent and held, and announces each change on the StaticBus.
 * An item's state isn't stored here but in the Item_Data found by its ID, where owning and lending
 * are separate flags. What is held is an ID in one of two slots, chosen by the item's class.
 * Lock() ends a loan and, if the item was held, empties its slot and has the item that
 * Factory_Item then reports taken up.
 */
#include "game/character/item/item_asset.h"

#include "engine/core/type_registry.h"
#include "game/character/item/factory_item.h"
#include "game/character/item/item_events.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/character/skin/data_character.h"
#include "game/character/skin/factory_character.h"

namespace Game {

REGISTER_TYPE(Item_Asset, "Game.Item_Asset", Asset);

using Parlex::StaticBus;

// The shared asset behind this item, since events carry a Shared.
static Shared<Item_Asset> Listed(const Item_Asset& item) { return Factory_Item::Get(item.ID()); }

Shared<Item_Asset> Item_Asset::SubItem() const {
  // Carpets and shoes come with the default weapon, whatever sub item their info names.
  if (Type() == Item_Type::Carpet || Type() == Item_Type::Shoes)
    return Factory_Item::DefaultWeapon();
  // `_info` needs no check here, because without it Type() is None.
  return Type() == Item_Type::Cape ? _info->SubItem() : nullptr;
}

Shared<Item_Info> Item_Asset::BaseInfo() const {
  if (_info) return _info.Share();
  Shared<Item_Asset> sub = SubItem();
  return sub ? sub->BaseInfo() : nullptr;
}

Shared<Item_Info_Weapon> Item_Asset::WeaponInfo() const {
  // The cast fails for a carpet, so its weapon comes from the default weapon below. Only one level
  // of sub item is looked at.
  if (Shared<Item_Info_Weapon> own = _info.Share().As<Item_Info_Weapon>()) return own;
  Shared<Item_Asset> sub = SubItem();
  return sub ? sub->_info.Share().As<Item_Info_Weapon>() : nullptr;
}

// ---- Owning it

Item_Data& Item_Asset::Data() const {
  Item_Data& data = Data_Item::Get(ID());
  // Free items become owned whenever their data is read. So Unlock() posts nothing for them and
  // Lock() leaves them alone.
  if (_info && _info->IsFree()) data.isUnlocked = true;
  return data;
}

void Item_Asset::Unlock() {
  // Only owning stops this. A lent item gets through and becomes owned.
  if (IsPermanentUnlocked()) return;
  Data().isUnlocked = true;
  Data_Item::Save();
  StaticBus<Event_Item_Unlocked>::Post({.config = Listed(*this)});
}

void Item_Asset::UnlockThisMinigame() {
  // An item that is owned or already lent posts no second event.
  if (IsUnlocked()) return;
  Data().isUnlockThisSession = true;
  StaticBus<Event_Item_Unlocked>::Post({.config = Listed(*this)});
}

void Item_Asset::Lock() {
  if (IsPermanentUnlocked()) return;
  Data().isUnlockThisSession = false;
  if (IsEquipped()) {
    Unequip();
    // Asked after Unequip(), when the slot no longer names this item.
    if (Shared<Item_Asset> weapon = Factory_Item::GetEquipped()) weapon->TakeUp();
  }
  StaticBus<Event_Item_Locked>::Post({.config = Listed(*this)});
}

void Item_Asset::UpdatePerLives() {
  if (_lastUnlockType == Unlock_Type::FreePerLives) Lock();
}
void Item_Asset::UpdatePerSession() { Lock(); }

// ---- Holding it

Parlex::DataValue<std::string>& Item_Asset::Slot() const {
  // Support items have a slot of their own, so one can be held along with an item of another
  // class.
  return Class() == Item_Class::Support ? Data_Item::EquippedBuff() : Data_Item::Equipped();
}

// An item without info has an empty ID, which mustn't match an empty slot.
bool Item_Asset::IsEquipped() const { return !ID().empty() && Slot().Value() == ID(); }

void Item_Asset::Equip() {
  Shared<Character_Skin_Asset> skin = Factory_Character::GetEquipped();
  // An Oddball skin gives way to each item but a carpet, and does so before the item is announced.
  if (Type() != Item_Type::Carpet && skin && skin->Type() == Character_Skin_Type::Oddball)
    Data_Character::FallbackLastNormalSkin();
  TakeUp();
}

void Item_Asset::TakeUp() {
  Slot().SetValue(ID());
  // The slot is written even while there is no player; only the event needs one.
  if (Ref<Player> player = GameStatic::Player())
    StaticBus<Event_Item_Equipped>::Post(
        {.character = player->Character(), .config = Listed(*this)});
}

void Item_Asset::Unequip() {
  // Leaves the slot alone if another item has taken it.
  if (IsEquipped()) Slot().SetValue("");
}

void Item_Asset::UnlockAndEquip() {
  Unlock();
  Equip();
}
void Item_Asset::UnlockAndEquipThisMinigame() {
  UnlockThisMinigame();
  Equip();
}

}  // namespace Game
