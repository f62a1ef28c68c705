#pragma once

#include "game/combat/npc/ai_component.h"

namespace Game {

// stand-in: warriors that fight over an area
class AI_Battle : public AI_Component {};

}  // namespace Game
