#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/asset.h"

namespace Game {

class Minigame_Selection_Asset;

// A minigame was picked in the hub.
struct Event_Minigame_Selection : Parlex::IEvent {
  const Shared<Minigame_Selection_Asset> config;
};

struct Event_CutScene_Start : Parlex::IEvent {};

struct Event_CutScene_Complete : Parlex::IEvent {};

// NPCs may be created now.
struct Event_AI_ConstructAllowed : Parlex::IEvent {};

struct Event_Tower_Constructed : Parlex::IEvent {};

struct Event_View_Force_Hide : Parlex::IEvent {};

struct Event_View_Force_Show : Parlex::IEvent {};

struct Event_MG_BattleRoyal_Start : Parlex::IEvent {};

// A minigame's tutorial has been played to its end.
struct Event_Tutorial_Completed : Parlex::IEvent {};

}  // namespace Game
