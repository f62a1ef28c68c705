/*
 * Compares the UTC day with the one kept from the last tick and raises an event when they differ.
 */
#include "game/economy/daily/new_day.h"

#include "engine/core/clock.h"
#include "engine/core/run_static.h"

namespace Game {

static RunStatic<Event<>> s_begun;
// Starts with the current day, so starting the game doesn't count as a new day.
static RunStatic<int64_t> s_today{[] { return Clock::UtcDay(); }};

Event<>& New_Day::Begun() { return *s_begun; }

void New_Day::Tick() {
  if (std::exchange(*s_today, Clock::UtcDay()) != Clock::UtcDay()) s_begun->Raise();
}

}  // namespace Game
