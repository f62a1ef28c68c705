#pragma once

#include "game/character/character.h"

namespace Game {

// Small rules that many features share. No character means the player.
class Character_Extensions {
 public:
  // Whether an event that names a character is meant for this one.
  static bool Is(const Ref<Character>& character, const Ref<Character>& named);
  static bool IsPlayer(const Ref<Character>& character);

  static Shared<Item_Info> GetEquippedItem(const Ref<Character>& character);
  static void DoEquipItem(const Ref<Character>& character, const Shared<Item_Info>& item);
  static void DoReleaseItem(const Ref<Character>& character);
  static void PlayFxLevelUp(const Ref<Character>& character);
};

}  // namespace Game
