/*
 * Alternates between a random rest and a randomly picked event in the Run coroutine. The active
 * event and its end time are kept in ZTL_Static, and the start and the end are also posted on the
 * bus. EndCurrentEvent serves both Run and OnDestroy and does nothing without an active event, so
 * a second call posts no second end.
 */
#include "game/speed_course/worlds/event_monitor.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Event_Monitor, "Game.ZTL_Event_Monitor", Parlex::MonoBase);

constexpr float kTimeToRead = 3;  // seconds

void ZTL_Event_Monitor::OnStart() {
  MonoSingleton::OnStart();
  Run();
}

void ZTL_Event_Monitor::OnDestroy() {
  MonoSingleton::OnDestroy();
  EndCurrentEvent();
}

Shared<ZTL_Event_Asset> ZTL_Event_Monitor::PickRandom(const Events& events) {
  float total = 0;
  for (const auto& event : events)
    if (event) total += event->Weight();
  if (events.empty() || total <= 0) return {};
  // Weights of 1 and 3 make a total of 4: a draw of 2.5 passes the first (sum 1) and takes the
  // second (sum 4).
  float drawn = Random::Global().Range(0.0f, total), sum = 0;
  for (const auto& event : events) {
    if (event) sum += event->Weight();
    if (event && drawn < sum) return event;
  }
  // Reached when the draw isn't below the final sum, as when it equals the total.
  return events.back();
}

void ZTL_Event_Monitor::EndCurrentEvent() {
  Shared<ZTL_Event_Asset> event = ZTL_Static::Now().ActiveEvent.Value();
  if (!event) return;
  // Cleared before the post, so listeners already find no active event; the local variable still
  // holds the asset for them.
  ZTL_Static::Now().ActiveEvent.SetValue({});
  ZTL_Static::Now().ActiveEventEndTime.SetValue(0);
  Parlex::StaticBus<Event_ZTL_Event_End>::Post({.event = event});
}

Task<> ZTL_Event_Monitor::Run() {
  while (true) {
    Shared<ZTL_World_Asset> world = ZTL_Static::World();
    float rest = world ? Random::Global().Range(world->EventIntervalMinSeconds(),
                                                world->EventIntervalMaxSeconds())
                       : 5;
    co_await WaitSeconds(static_cast<double>(rest));
    // Read again, because the world may have changed during the rest.
    world = ZTL_Static::World();
    Shared<ZTL_Event_Asset> event = world ? PickRandom(world->Events()) : nullptr;
    if (!event) {
      Log::Warning(
          "[ZTL_Event_Monitor] PickRandom trả về null — Events rỗng hoặc weight=0. "
          "(No event was picked: there are none, or none has a weight.)");
      // The next round begins with a rest, so a world without events is asked again only after it.
      continue;
    }
    ZTL_Static::Now().ActiveEvent.SetValue(event);
    ZTL_Static::Now().ActiveEventEndTime.SetValue(Clock::Time() +
                                                  static_cast<double>(event->DurationSeconds()));
    Parlex::StaticBus<Event_ZTL_Event_Start>::Post({.event = event});
    Parlex::UINotificationText::Push(ZTL_Static::BuildEventStartText(*event), kTimeToRead);
    co_await WaitSeconds(static_cast<double>(event->DurationSeconds()));
    EndCurrentEvent();
  }
}

}  // namespace Game
