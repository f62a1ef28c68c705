#pragma once

#include "engine/core/event.h"

namespace Game {

// Protects a player who can't steer because a popup is open, and for a moment afterwards, so that
// nobody who waited beside the player strikes first.
class PopupShelter {
 public:
  static bool IsBehindPopup();
  static bool IsOn();  // also for a moment after the last popup has closed
  // Protects the player for such a moment. Call it after something else took the controls away.
  static void GiveRespite();
  static Event<>& EventChanged();
};

}  // namespace Game
