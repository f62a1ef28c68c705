#pragma once

#include "engine/core/event.h"

namespace Game {

// Who sits behind a popup can't steer, so nothing may harm him, nor at once afterwards: whoever
// waited beside him would strike first.
class PopupShelter {
 public:
  static bool IsBehindPopup();
  static bool IsOn();  // also for a moment after the last popup has closed
  static Event<>& EventChanged();
};

}  // namespace Game
