#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/maths.h"
#include "game/shell/save/currency_type.h"

namespace Game {

// A reward is in the balance already, but its icons fly later: until then the bars leave it out.
struct Event_Currency_Spread_Announced : Parlex::IEvent {
  const Currency_Type type;
  const double amount;
};

// Currency flies from a place to its bar.
struct Event_Currency_Spread_Start : Parlex::IEvent {
  const Currency_Type type;
  const double amount;
  const Vec3 startPosition;
  const bool useBackground;
  const int renderCount;
  const Currency_Spread_Mode mode;
  const bool startIsWorldPos;
  const float itemScale;
};

// A flight of currency has ended.
struct Event_Currency_Spread_End : Parlex::IEvent {};

}  // namespace Game
