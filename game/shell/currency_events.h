#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/maths.h"
#include "game/shell/save/currency_type.h"

namespace Game {

// A reward comes into the balance now but flies later: until then the bars leave it out.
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

// Posted without an object.
struct Event_Currency_Spread_End : Parlex::IEvent {};

}  // namespace Game
