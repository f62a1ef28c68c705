#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/asset.h"
#include "game/character/item/rarity_type.h"

namespace Game {

class Minigame_Selection_Asset;

// The player goes home; the scene changes after it. Posted without an object.
struct Event_Home_Return : Parlex::IEvent {};

// A minigame was picked in the hub.
struct Event_Minigame_Selection : Parlex::IEvent {
  const Shared<Minigame_Selection_Asset> config;
};

struct Event_Gameplay_UI_SetActive : Parlex::IEvent {
  const bool isActive;
  const bool includePlayerGUI;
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

// Posted without an object.
struct Event_PetHeist_HireGuard : Parlex::IEvent {};

struct Event_PetHeist_TabSelected : Parlex::IEvent {
  const Rarity_Type tab;
};

}  // namespace Game
