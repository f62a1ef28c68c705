#pragma once

#include "engine/scene/component.h"
#include "game/character/character_events.h"
#include "game/speed_course/course_events.h"

namespace Game {

// Leads the player of the first world to the world gate, once, when the lessons are over and the
// second world is open. It is hidden while the player runs the course.
class ZTL_World_Gate_Guide : public Component {
 public:
  static constexpr int TargetWorldID = 2;
  static constexpr int HideAtCheckpointIndex = 2;

  void OnCreate() override;
  void OnStart() override { TryShowArrow(); }

 private:
  void TryShowArrow();
  void OnFinish(const Event_ZTL_ReturnBackWithReward* event);
  void OnRevive(const Event_Character_Revive_Checkpoint* event);
  void OnCheckpoint(const Event_Checkpoint_Enter* event);
  void OnLevel(const int&) { TryShowArrow(); }
};

}  // namespace Game
