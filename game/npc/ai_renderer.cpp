/*
 * Settles which skin the character wears and lets the finished skin trigger the equipping.
 * OnCreate subscribes to the renderer, OnStart and SetFixedSkin ask for a skin through LoadSkin,
 * and the loaded event then leads to EquipWeapon, which a revival runs again. The item is
 * therefore chosen for the skin that is present at that moment.
 */
#include "game/npc/ai_renderer.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/character_extensions.h"
#include "game/character/item/item_asset.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/factory_character.h"
#include "game/npc/ai.h"

namespace Game {

REGISTER_TYPE(AI_Renderer, "Game.AI_Renderer", MonoCached);

void AI_Renderer::Describe(Fields& fields) {
  fields("_overrideSkin", _overrideSkin);
  fields("_overrideWeapon", _overrideWeapon);
  fields("_keepSkinIfHasWeapon", _keepSkinIfHasWeapon);
}

void AI_Renderer::OnCreate() {
  const Ref<Character>& character = Hub()->Character();
  character->Renderer()->EventSkinLoaded.Add(this, &AI_Renderer::OnSkinLoaded);
  character->EventRevive().Add(this, &AI_Renderer::EquipWeapon);
}

void AI_Renderer::SetFixedSkin(const Shared<Character_Skin_Asset>& skin) {
  _overrideSkin = skin;
  LoadSkin();
}

void AI_Renderer::LoadSkin() {
  const Ref<Character>& character = Hub()->Character();
  if (_overrideSkin) {
    character->Renderer()->LoadSkin(_overrideSkin);
  } else if (!_overrideWeapon) {
    Character_Extensions::LoadRandomSkin(character);
  } else if (!_weaponSkinInitialized || !_keepSkinIfHasWeapon) {
    // With _keepSkinIfHasWeapon set, only the first pass gets here and later ones load nothing;
    // with it cleared, each pass draws another Normal skin.
    character->Renderer()->LoadSkin(Factory_Character::GetRandomSkin(Character_Skin_Type::Normal));
    _weaponSkinInitialized = true;
  }
}

void AI_Renderer::EquipWeapon() {
  const Ref<Character>& character = Hub()->Character();
  const Shared<Character_Skin_Asset>& skin = character->Renderer()->SkinAsset();
  // A revival can come before there is a skin; the loaded event then calls this again.
  if (!skin) return;
  // Goes before the override weapon, so even a fixed weapon is put away.
  if (character->ForceNoWeapon().Value()) return Character_Extensions::DoReleaseItem(character);
  if (_overrideWeapon)
    return Character_Extensions::DoEquipItem(character, _overrideWeapon->BaseInfo());
  Character_Extensions::DoEquipItemOfSkin(character);
}

}  // namespace Game
