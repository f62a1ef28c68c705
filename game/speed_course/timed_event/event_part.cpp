/*
 * Connects a part of the event to the messages for its start and end, and catches up at once if an
 * event is already running.
 */
#include "game/speed_course/timed_event/event_part.h"

#include "game/speed_course/zoomtile_static.h"

namespace Game {

void ZTL_MinigameEvent_Part::OnStart() {
  using Parlex::StaticBus;
  StaticBus<Event_ZTL_MinigameEvent_Start>::Subscribe(this, &ZTL_MinigameEvent_Part::HearStart);
  StaticBus<Event_ZTL_MinigameEvent_End>::Subscribe(this, &ZTL_MinigameEvent_Part::HearEnd);
  if (Shared<ZTL_MinigameEvent_Config> running = ZTL_Static::Now().ActiveMinigameEvent.Value())
    OnEventStart(running);
}

}  // namespace Game
