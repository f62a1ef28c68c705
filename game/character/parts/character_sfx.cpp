#include "game/character/parts/character_sfx.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Character_Sfx, "Game.Character_Sfx", MonoCached);

void Character_Sfx::Describe(Fields& fields) {
  fields("_sfxJump", _sfxJump);
  fields("_sfxDead", _sfxDead);
  fields("_sfxHeroLanding", _sfxHeroLanding);
  fields("_sfxRespawn", _sfxRespawn);
}

}  // namespace Game
