#pragma once

#include "engine/scene/component.h"
#include "game/speed_course/course_events.h"

namespace Game {

constexpr float kSpawnEffectSeconds = 2;  // when a boss or a mini-boss appears

// A participant of the timed event. OnEventStart is also called if the event began before this
// component. Overrides of OnStart call this one's last.
class ZTL_MinigameEvent_Part : public Component {
 public:
  void OnStart() override;

 protected:
  virtual void OnEventStart(const Shared<ZTL_MinigameEvent_Config>& config) = 0;
  virtual void OnEventEnd() = 0;

 private:
  void HearStart(const Event_ZTL_MinigameEvent_Start* event) { OnEventStart(event->config); }
  void HearEnd(const Event_ZTL_MinigameEvent_End*) { OnEventEnd(); }
};

}  // namespace Game
