#include "game/character/character_extensions.h"

#include "base/core/audio/audio_manager.h"
#include "game/character/parts/character_fx.h"
#include "game/combat/item/item_info.h"
#include "game/shell/config/factory_audio.h"

namespace Game {

bool Character_Extensions::Is(const Ref<Character>& character, const Ref<Character>& named) {
  if (!character) return false;
  return named ? character == named : character->IsPlayer();
}

bool Character_Extensions::IsPlayer(const Ref<Character>& character) {
  return !character || character->IsPlayer();
}

// stand-in: items in a character's hands
Shared<Item_Info> Character_Extensions::GetEquippedItem(const Ref<Character>&) { return {}; }
void Character_Extensions::DoEquipItem(const Ref<Character>&, const Shared<Item_Info>&) {}
void Character_Extensions::DoReleaseItem(const Ref<Character>&) {}

void Character_Extensions::PlayFxLevelUp(const Ref<Character>& character) {
  if (!character) return;
  if (character->Fx()) character->Fx()->PlayFxLevelUp();
  if (character->IsPlayer()) Parlex::Audio::AudioManager::Play(Factory_Audio::SfxLevelUp());
}

}  // namespace Game
