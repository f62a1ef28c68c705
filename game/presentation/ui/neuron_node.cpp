/*
 * Registers a component without data or behaviour; its presence is the mark.
 */
#include "game/presentation/ui/neuron_node.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Neuron_Node, "Game.Neuron_Node", Component);

}  // namespace Game
