#pragma once

#include "engine/core/asset.h"

namespace Game {

// stand-in: the timed boss event
class ZTL_MinigameEvent_Config : public Asset {};

}  // namespace Game
