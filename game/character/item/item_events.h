#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/asset.h"
#include "game/character/item/rarity_type.h"

namespace Game {

class Character;
class Character_Skin_Asset;
class Item_Asset;
class Wing_Asset;
class ZTL_Trail_Asset;

struct Event_Character_Skin_Equip : Parlex::IEvent {
  const Shared<Character_Skin_Asset> skin;
  const Ref<Character> character;
};

struct Event_Character_Skin_Unlocked : Parlex::IEvent {
  const Shared<Character_Skin_Asset> config;
};

// Puts a trail on a character; none takes it off.
struct Event_Character_Trail_Equip : Parlex::IEvent {
  const Shared<ZTL_Trail_Asset> trail;
  const Ref<Character> character;
};

// A character has taken an item; none means empty hands.
struct Event_Item_Equipped : Parlex::IEvent {
  const Ref<Character> character;
  const Shared<Item_Asset> config;
};

struct Event_Item_Locked : Parlex::IEvent {
  const Shared<Item_Asset> config;
};

struct Event_Item_Unlocked : Parlex::IEvent {
  const Shared<Item_Asset> config;
};

struct Event_Wing_Equip : Parlex::IEvent {
  const Shared<Wing_Asset> config;
  const Ref<Character> character;
};

struct Event_Wing_Unequip : Parlex::IEvent {
  const Shared<Wing_Asset> config;
  const Ref<Character> character;
};

struct Event_Wing_Unlocked : Parlex::IEvent {
  const Shared<Wing_Asset> config;
};

// NPCs should take their weapons now.
struct Event_AI_RollingWeapon_Start : Parlex::IEvent {};

struct Event_PetHeist_HireGuard : Parlex::IEvent {};

struct Event_PetHeist_TabSelected : Parlex::IEvent {
  const Rarity_Type tab;
};

}  // namespace Game
