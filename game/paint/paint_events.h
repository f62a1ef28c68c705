#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/asset.h"
#include "game/paint/keycap_tab_type.h"

namespace Game {

struct Event_PKB_Keycaps_TabSelected : Parlex::IEvent {
  const PKB_Keycap_Tab_Type tabType;
};

// A worker was hired.
struct Event_PKB_Worker_Buy : Parlex::IEvent {};

// The player has been reborn.
struct Event_PKB_Rebirth : Parlex::IEvent {
  bool fullReset = false;
};

}  // namespace Game
