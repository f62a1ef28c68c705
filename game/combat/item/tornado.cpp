/*
 * Registers Tornado with the type registry as a plain Component.
 */
#include "game/combat/item/tornado.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"

namespace Game {

REGISTER_TYPE(Tornado, "Game.Tornado", Component);

}  // namespace Game
