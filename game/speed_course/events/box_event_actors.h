#pragma once

#include "engine/scene/component.h"

namespace Game {

// stand-in: those who chase and are chased in the box event
class ZTL_BoxEvent_Chaser : public Component {};
class ZTL_BoxEvent_Boss : public Component {};

}  // namespace Game
