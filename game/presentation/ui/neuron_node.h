#pragma once

#include "engine/scene/component.h"

namespace Game {

// Marks a place to patrol to.
class Neuron_Node : public Component {};

}  // namespace Game
