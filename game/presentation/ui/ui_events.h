#pragma once

#include "base/core/events/static_bus.h"

namespace Game {

// The player goes home from the settings; the scene changes after this event. The result popup of
// the obstacle course leads home without it.
struct Event_Home_Return : Parlex::IEvent {};

// Shows or hides the interface of the minigame that is played.
struct Event_Gameplay_UI_SetActive : Parlex::IEvent {
  const bool isActive;
  const bool includePlayerGUI;
};

}  // namespace Game
