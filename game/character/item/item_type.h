#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// The hundreds group the kinds: knives, swords, throwables, other melee, the gun, support.
enum class Item_Type {
  None = 0,
  KnifeDefault = 1,
  KnifeBlack = 2,
  KnifeCard = 3,
  KnifeIce = 4,
  KnifeFire = 5,
  KnifePoison = 6,
  KnifeRainbow = 7,
  SerahpBlade = 8,
  KnifeGalaxy = 9,
  SwordGreat = 101,
  SwordDeadly = 102,
  SwordFreeze = 103,
  ThrowBanana = 201,
  RoundShield = 202,
  StormHammer = 203,
  Shuriken = 204,
  GemGauntlet = 301,
  Bonk = 302,
  Trident = 303,
  Gun_Electric = 401,
  Carpet = 1001,
  Jetpack = 1002,
  Shoes = 1003,
  Cape = 1004,
  CoilSpring = 1005,
  Oddball = 8888,
};
ENUM_NAMES(Item_Type, None, KnifeDefault, KnifeBlack, KnifeCard, KnifeIce, KnifeFire, KnifePoison,
           KnifeRainbow, SerahpBlade, KnifeGalaxy, SwordGreat, SwordDeadly, SwordFreeze,
           ThrowBanana, RoundShield, StormHammer, Shuriken, GemGauntlet, Bonk, Trident,
           Gun_Electric, Carpet, Jetpack, Shoes, Cape, CoilSpring, Oddball)

// Whether an item is thrown or shot.
constexpr bool IsRangedThrow(Item_Type type) {
  return (type >= Item_Type::ThrowBanana && type <= Item_Type::Shuriken) ||
         type == Item_Type::Gun_Electric;
}

// Weapons go to the weapon slot, support items to the slot of their own.
enum class Item_Class { Battle = 0, Support = 1, SupportNoneAttack = 2 };
ENUM_NAMES(Item_Class, Battle, Support, SupportNoneAttack)

enum class Item_Rank { Normal = 0, Rare = 1, Legend = 2 };
ENUM_NAMES(Item_Rank, Normal, Rare, Legend)

// How an offer is obtained.
enum class Unlock_Type {
  Free = 0,
  Ads = 10,
  Currency = 20,
  Gacha = 40,
  FreeWithWaitingTime = 101,
  FreePerLives = 103,
  FreeWithWaitingTimeAndLockWhenUse = 104,
};
ENUM_NAMES(Unlock_Type, Free, Ads, Currency, Gacha, FreeWithWaitingTime, FreePerLives,
           FreeWithWaitingTimeAndLockWhenUse)

}  // namespace Game
