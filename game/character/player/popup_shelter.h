#pragma once

#include "engine/core/event.h"

namespace Game {

// Protects a player who can't steer because a popup is open, and for a moment afterwards, so that
// nobody who waited beside the player strikes first.
class PopupShelter {
 public:
  static bool IsBehindPopup();
  static bool IsOn();  // also for a moment after the last popup or an ad has closed
  // Whether a popup may open by itself. Over another one, or just after it, it would take a tap or
  // an Escape that was meant for that one. On the way to another scene it comes too late.
  static bool MayInterrupt();
  // Protects the player for such a moment. Call it after something else took the controls away.
  static void GiveRespite();
  static Event<>& EventChanged();
};

}  // namespace Game
