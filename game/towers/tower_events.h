/*
 * Declares the events for the snake's coming and leaving, and one that carries a morph color.
 */
#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/asset.h"
#include "game/npc/morph_color.h"

namespace Game {

struct Event_SNT_Snake_Appear : Parlex::IEvent {};

struct Event_SNT_Snake_Leave : Parlex::IEvent {};

struct Event_Character_Morph_SwitchColor : Parlex::IEvent {
  const MorphColor color;
};

}  // namespace Game
