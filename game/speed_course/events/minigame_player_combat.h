#pragma once

#include "engine/scene/component.h"

namespace Game {

// stand-in: the player's weapons in the timed boss event
class ZTL_MinigameEvent_PlayerCombat : public Component {};

}  // namespace Game
