/*
 * Passes a touching character on to its own Kill with the authored type, unless immortality spares
 * it.
 */
#include "game/obstacles/platform/platform_kill.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"

namespace Game {

REGISTER_TYPE(PlatformKill, "Game.PlatformKill", MonoCached);

void PlatformKill::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_type", _type);
}

void PlatformKill::Kill(const Ref<Character>& character) const {
  // ObstacleBypassImmortal kills even the immortal; other types spare them.
  if (!character->IsImmortal() || _type == Killer_Type::ObstacleBypassImmortal)
    character->Kill(_type);
}

}  // namespace Game
