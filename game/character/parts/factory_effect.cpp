/*
 * Names the fields under which the asset stores its durations and pooled effects, which the static
 * getters read from the loaded asset.
 */
#include "game/character/parts/factory_effect.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Factory_Effect, "Game.Factory_Effect", Asset);

void Factory_Effect::Describe(Fields& fields) {
  fields("_burnKillDelay", _burnKillDelay);
  fields("_freezeDuration", _freezeDuration);
  fields("_poisonDuration", _poisonDuration);
  fields("_fxDeath", _fxDeath);
  fields("_fxLanding", _fxLanding);
}

}  // namespace Game
