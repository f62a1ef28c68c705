#pragma once

#include "game/npc/ai_waypoint.h"

namespace Obby {

class AI;

// Leads a bot from waypoint to waypoint of the scene. On a course with stages these come first.
class AIFollowWaypoint : public Component {
 public:
  void OnCreate() override;
  void OnStart() override;

 private:
  void FollowNearest();
  void OnChaseComplete();
  void OnIdleComplete();

  Ref<AI> _ai;
  Ref<Game::AI_Waypoint> _waypointPrevious, _waypoint, _waypointNext;
};

}  // namespace Obby
