#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/asset.h"

namespace Game {

class Minigame_Selection_Asset;

// A minigame was picked in the hub.
struct Event_Minigame_Selection : Parlex::IEvent {
  const Shared<Minigame_Selection_Asset> config;
};

// Posted without an object.
struct Event_CutScene_Start : Parlex::IEvent {};

// Posted without an object.
struct Event_CutScene_Complete : Parlex::IEvent {};

// Posted without an object.
struct Event_AI_ConstructAllowed : Parlex::IEvent {};

// Posted without an object.
struct Event_Tower_Constructed : Parlex::IEvent {};

// Posted without an object.
struct Event_View_Force_Hide : Parlex::IEvent {};

// Posted without an object.
struct Event_View_Force_Show : Parlex::IEvent {};

// Posted without an object.
struct Event_MG_BattleRoyal_Start : Parlex::IEvent {};

// A minigame's tutorial has been played to its end. Posted without an object.
struct Event_Tutorial_Completed : Parlex::IEvent {};

}  // namespace Game
