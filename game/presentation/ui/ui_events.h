#pragma once

#include "base/core/events/static_bus.h"

namespace Game {

// The player goes home; the scene changes after this event.
struct Event_Home_Return : Parlex::IEvent {};

// Shows or hides the interface of the minigame that is played.
struct Event_Gameplay_UI_SetActive : Parlex::IEvent {
  const bool isActive;
  const bool includePlayerGUI;
};

}  // namespace Game
