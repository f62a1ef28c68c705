#include "game/character/skin/factory_character.h"

#include "engine/core/type_registry.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

REGISTER_TYPE(Factory_Character, "Game.Factory_Character", Asset);

void Factory_Character::Describe(Fields& fields) {
  fields("_skinDefault", _skinDefault);
  fields("_boosterJumpMultiple", _boosterJumpMultiple);
  fields("_reviveDelay", _reviveDelay);
  fields("_reviveProtectDuration", _reviveProtectDuration);
}

bool Factory_Character::IsShieldReviveAllowed() {
  return ReviveProtectDuration() > 0 && Minigame_Static::IsShieldReviveAllowed();
}

}  // namespace Game
