/*
 * Loads the equipped figure at the start and hands out its items after each load. OnCreate listens
 * before OnStart loads, so even a figure that is ready at once is noticed.
 */
#include "game/character/player/player_renderer.h"

#include "engine/core/type_registry.h"
#include "game/character/character_extensions.h"
#include "game/character/item/factory_item.h"
#include "game/character/player/player.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/factory_character.h"

namespace Game {

REGISTER_TYPE(Player_Renderer, "Game.Player_Renderer", MonoCached);

void Player_Renderer::OnCreate() {
  Hub()->Character()->Renderer()->EventSkinLoaded.Add(this, &Player_Renderer::OnSkinLoaded);
}

void Player_Renderer::OnStart() {
  Hub()->Character()->Renderer()->LoadSkin(Factory_Character::GetEquipped());
}

void Player_Renderer::OnSkinLoaded(Ref<Character_Skin>) {
  const Ref<Character>& character = Hub()->Character();
  // Where weapons are forbidden, the item is released first and permitted ones go back on. A
  // carpet in use is equipped by a call of its own, and the figure's usual item is skipped.
  if (character->ForceNoWeapon().Value()) {
    Character_Extensions::DoReleaseItem(character);
    Character_Extensions::DoEquipItem(character);  // only items that are no weapons
    Shared<Item_Asset> carpet = Factory_Item::Get(Item_Type::Carpet);
    if (carpet && carpet->IsActived())
      Character_Extensions::DoEquipItem(character, carpet->BaseInfo());
    return;
  }
  Character_Extensions::DoEquipItemOfSkin(character);
}

}  // namespace Game
