/*
 * Registers the platform type, whose behaviour comes entirely from the SequencePlatform template.
 */
#include "game/obstacles/platform/platform_move.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Platform_Move, "Game.Platform_Move", MonoCached);

}  // namespace Game
