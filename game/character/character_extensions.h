#pragma once

#include "game/character/character.h"

namespace Game {

class Item_Activator;
class Item_Info_Weapon;

// Small rules that many features share. No character means the player.
class Character_Extensions {
 public:
  // Whether an event that names a character is meant for this one.
  static bool Is(const Ref<Character>& character, const Ref<Character>& named);
  static bool IsPlayer(const Ref<Character>& character);
  static bool IsHitAllowed(const Ref<Character>& character);

  // ---- Items
  static bool IsSkinAvailable(const Ref<Character>& character);
  static bool IsSkinAllowEquipItem(const Ref<Character>& character);
  static bool IsItemEquipAllowed(const Ref<Character>& character);
  static Ref<Item_Activator> ItemActivator(const Ref<Character>& character);
  static Shared<Item_Info_Weapon> WeaponInfo(const Ref<Character>& character);
  static Shared<Item_Info> GetEquippedItem(const Ref<Character>& character);
  static void DoEquipItem(const Ref<Character>& character);  // the player's own, or a random item
  static void DoEquipItem(const Ref<Character>& character, const Shared<Item_Info>& item);
  static void DoReleaseItem(const Ref<Character>& character);
  static void DoEquipItemOfSkin(const Ref<Character>& character);  // if the figure can hold one
  // A thief's hands are full, and it runs slower.
  static void DoStealing(const Ref<Character>& character, bool stealing);

  static void LoadRandomSkin(const Ref<Character>& character);
  static void PlayFxLevelUp(const Ref<Character>& character);
};

}  // namespace Game
