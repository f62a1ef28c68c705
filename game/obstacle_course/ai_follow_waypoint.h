#pragma once

#include "game/npc/ai_waypoint.h"

namespace Obby {

class AI;

// A waypoint for AIFollowWaypoint.
class AIWaypoint : public Game::AI_Waypoint {
 public:
  AIWaypoint() { _spread = 0.5f; }
};

// All waypoints that the bots of a course may follow.
class AIWaypointManager : public Parlex::MonoSingleton<AIWaypointManager> {
 public:
  void Construct();                                             // takes those below it
  Ref<AIWaypoint> GetNearestWaypoint(const Vec3& point) const;  // none when there are none

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override { fields("_waypoints", _waypoints); }
  void OnCreate() override;

 private:
  std::vector<Ref<AIWaypoint>> _waypoints;  // those below it when none are authored
};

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
