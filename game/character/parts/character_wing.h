#pragma once

#include "game/character/character_component.h"
#include "game/character/wing/wing_asset.h"

namespace Game {

class Character_Skin;
class Item_Info;
struct Event_Wing_Equip;
struct Event_Wing_Unequip;

// Puts wings on a character, which then jumps higher. Lent ones replace those of its weapon.
class Character_Wing : public Character_Component {
 public:
  void OnCreate() override;

 private:
  void Choose();
  void Lend(const Ref<Game::Character>& character, const Shared<Wing_Asset>& wing);
  void OnWingEquip(const Event_Wing_Equip* event);
  void OnWingUnequip(const Event_Wing_Unequip* event);
  void OnEquipped(Shared<Item_Info>) { Choose(); }
  void OnSkinLoaded(Ref<Character_Skin>) { Choose(); }

  Shared<Wing_Asset> _lent;
};

}  // namespace Game
