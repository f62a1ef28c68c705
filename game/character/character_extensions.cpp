/*
 * Answers questions about a character and changes what it holds, wears and shows, by way of its
 * renderer, item, animator and controller. A missing part usually makes a query answer false or
 * null and an action do nothing. Equipping depends on the skin, so the item functions ask the skin
 * first and reach the held item through the skin's activator. Nothing is stored here: changes go
 * to the character, its parts and, when the player steals, the camera and the attack button.
 */
#include "game/character/character_extensions.h"

#include "base/core/audio/audio_manager.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/item/item_activator.h"
#include "game/character/item/item_static.h"
#include "game/character/parts/character_animator.h"
#include "game/character/parts/character_fx.h"
#include "game/character/parts/character_item.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/character/player/player_gui.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/factory_character.h"
#include "game/presentation/config/factory_audio.h"
#include "game/presentation/fx/fx_follow.h"

namespace Game {

namespace {

constexpr float kStealingMoveSpeedPenalty = 0.15f, kStealingAnimatorSpeedMultiplier = 0.85f;
constexpr char kStealing[] = "sap_stealing";

}  // namespace

// An event that names nobody is meant for the player. A missing character matches nothing here,
// whereas IsPlayer answers true for it.
bool Character_Extensions::Is(const Ref<Character>& character, const Ref<Character>& named) {
  if (!character) return false;
  return named ? character == named : character->IsPlayer();
}

bool Character_Extensions::IsPlayer(const Ref<Character>& character) {
  return !character || character->IsPlayer();
}

// Of the shields only the permanent one counts here; a temporary one does not make this false. The
// state test refuses a ragdoll as well as a dead character, and without a controller the ladder
// test is passed over.
bool Character_Extensions::IsHitAllowed(const Ref<Character>& character) {
  return character && !character->IsHitImmune && !character->IsPermanentShieldEnabled() &&
         character->State() == Character_State::Alive &&
         !(character->Controller() &&
           character->Controller()->CurrentState() == CharacterKC::State::ClimbingLadder);
}

// ---- Items

bool Character_Extensions::IsSkinAvailable(const Ref<Character>& character) {
  return character && character->Renderer() && character->Renderer()->Skin();
}
bool Character_Extensions::IsSkinAllowEquipItem(const Ref<Character>& character) {
  return character && character->Renderer() && character->Renderer()->SkinAsset() &&
         character->Renderer()->SkinAsset()->IsSkinAllowEquipItem();
}
bool Character_Extensions::IsItemEquipAllowed(const Ref<Character>& character) {
  return character && character->Item() && character->Item()->IsEquipAllowed();
}

// The activator belongs to the loaded skin, not to the character, so fetch it anew instead of
// keeping it across a change of skin.
Ref<Item_Activator> Character_Extensions::ItemActivator(const Ref<Character>& character) {
  return IsSkinAvailable(character) ? character->Renderer()->Skin()->ItemActivator() : nullptr;
}

// A figure that can hold nothing has its weapon built in.
static Shared<Item_Info> BuiltIn(const Ref<Character>& character) {
  const Shared<Character_Skin_Asset>& skin = character->Renderer()->SkinAsset();
  return skin ? skin->InfoWeapon() : nullptr;
}

// Prefers the item in the hands. With empty hands, no loaded skin or a skin that may not equip, it
// falls back to the weapon of the skin asset, which can be null too.
Shared<Item_Info_Weapon> Character_Extensions::WeaponInfo(const Ref<Character>& character) {
  if (!character || !character->Renderer()) return {};
  Ref<Item_Activator> items = ItemActivator(character);
  bool holds = IsSkinAllowEquipItem(character) && items && items->EquippedInfo();
  return Item_Info_Weapon::Of(holds ? items->EquippedInfo() : BuiltIn(character));
}

Shared<Item_Info> Character_Extensions::GetEquippedItem(const Ref<Character>& character) {
  if (!character || !character->Renderer()) return {};
  const Shared<Character_Skin_Asset>& skin = character->Renderer()->SkinAsset();
  // An Oddball answers with its built-in weapon whatever the activator holds. For other types
  // empty hands give null, where WeaponInfo would still try the skin's weapon.
  if (skin && skin->Type() == Character_Skin_Type::Oddball) return BuiltIn(character);
  Ref<Item_Activator> items = ItemActivator(character);
  return items ? items->EquippedInfo() : nullptr;
}

void Character_Extensions::DoEquipItem(const Ref<Character>& character) {
  DoEquipItem(character, Item_Static::GetEquippableItem(character));
}
void Character_Extensions::DoEquipItem(const Ref<Character>& character,
                                       const Shared<Item_Info>& item) {
  if (IsSkinAllowEquipItem(character) && character->Item()) character->Item()->Equip(item);
}
void Character_Extensions::DoReleaseItem(const Ref<Character>& character) {
  if (ItemActivator(character) && character->Item()) character->Item()->Equip(nullptr);
}

// The caller must make sure that the renderer already has a skin asset, since its type decides
// everything here. Types other than the three named leave the hands as they are.
void Character_Extensions::DoEquipItemOfSkin(const Ref<Character>& character) {
  const Character_Skin_Type type = character->Renderer()->SkinAsset()->Type();
  if (type == Character_Skin_Type::Normal || type == Character_Skin_Type::Party) {
    if (Item_Static::IsRollingAllowed().Value()) DoEquipItem(character);
  } else if (type == Character_Skin_Type::Oddball) {
    DoReleaseItem(character);
    if (character->Animator()) character->Animator()->OnRevive();
  }
}

// True starts the theft and false ends it. Both use the key kStealing, so ending it sets the speed
// addition from -0.15 back to 0 and removes the animator's 0.85, without touching entries under
// other keys.
void Character_Extensions::DoStealing(const Ref<Character>& character, bool stealing) {
  if (!character) return;
  character->SetCarrying(stealing);
  if (const Ref<CharacterKC>& controller = character->Controller())
    controller->SetMoveSpeedAddition(kStealing, stealing ? -kStealingMoveSpeedPenalty : 0);
  if (stealing) DoReleaseItem(character);
  if (const Ref<Character_Animator>& animator = character->Animator()) {
    if (stealing)
      animator->SetSpeedSource(kStealing, kStealingAnimatorSpeedMultiplier);
    else
      animator->RemoveSpeedSource(kStealing);
    animator->SetStealing(stealing);
  }
  if (character->IsPlayer()) {
    if (Ref<CameraThirdPerson> camera = CameraManager::CameraThirdPerson())
      camera->SetCharacterScale(stealing ? 1.5f : 1, 0.15f);
    if (Ref<Player> player = GameStatic::Player(); player && player->GUI()) {
      Shared<Item_Info> item = GetEquippedItem(character);
      player->GUI()->SetButtonAttackEnabled(!stealing && Item_Static::IsItemAvailable().Value() &&
                                            item && item->IsAttackable());
    }
  }
  // The item put away at the start was not remembered, so GetEquippableItem chooses anew and may
  // give another one.
  if (!stealing) DoEquipItem(character);
}

// ---- Looks

void Character_Extensions::LoadRandomSkin(const Ref<Character>& character) {
  if (!character || !character->Renderer()) return;
  const Shared<Character_Skin_Asset> worn = character->Renderer()->SkinAsset();
  // With ForceNoWeapon set, a Normal skin is loaded whatever is worn. Otherwise a character
  // without a skin gets a random allowed one, a Normal skin gives way to a random Normal one, and
  // a skin of another type stays.
  if (!character->ForceNoWeapon().Value()) {
    if (!worn) return character->Renderer()->LoadSkin(Factory_Character::GetRandomAllowed());
    if (worn->Type() != Character_Skin_Type::Normal) return;
  }
  character->Renderer()->LoadSkin(Factory_Character::GetRandomSkin(Character_Skin_Type::Normal));
}

void Character_Extensions::PlayFxLevelUp(const Ref<Character>& character) {
  if (!character) return;
  bool hasOwn = character->Fx() && character->Fx()->PlayFxLevelUp();
  const Shared<Parlex::PoolPrefabConfig>& pool = Factory_Character::FxLevelUp();
  // The pooled effect is used only if the character has no Fx part or that part returned false, so
  // the two don't play together. Without an Fx_Follow it is placed once and not told to follow.
  if (Ref<Parlex::PoolPrefabItem> effect =
          !hasOwn && pool ? Parlex::PoolPrefabGlobal::Get(pool) : nullptr) {
    effect->GetTransform().SetPosition(character->GetTransform().Position());
    if (Ref<Fx_Follow> follow = effect->Get<Fx_Follow>())
      follow->Follow(&character->GetTransform());
  }
  if (character->IsPlayer()) Parlex::Audio::AudioManager::Play(Factory_Audio::SfxLevelUp());
}

}  // namespace Game
