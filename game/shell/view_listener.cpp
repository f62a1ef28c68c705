/*
 * Registers the component, so that scene data can name it.
 */
#include "game/shell/view_listener.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(ViewListener, "Game.ViewListener", Parlex::MonoBase);

}  // namespace Game
