#pragma once

#include "game/combat/npc/ai_component.h"

namespace Game {

// stand-in: how a bot climbs the monster tower
class Monster_Tower_AI : public AI_Component {};

}  // namespace Game
