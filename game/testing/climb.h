#pragma once

#include "engine/physics/physics.h"
#include "game/npc/ai_waypoint.h"
#include "game/testing/road.h"

namespace Game {

// Plays by the keys: from point to point, with jumps over gaps and up steps. False when the player
// is not at the last one in time.
inline bool FollowWay(Road& game, const std::vector<Vec3>& way, double limit) {
  size_t next = 0;
  bool isThere = game.Until(
      [&] {
        const Vec3 place = Road::RunnersPlace();
        const Vec3 goal = way[next] - place;
        if (std::hypot(goal.x, goal.z) < 0.7f && std::abs(goal.y) < 1) return ++next == way.size();

        const Vec3 ahead = glm::normalize(Vec3(goal.x, 0, goal.z));
        const bool isGap = !Physics::Raycast(place + 0.5f * kUp + 0.5f * ahead, -kUp, 1);
        const bool isStep = goal.y > 0.3f && goal.y < 2 &&
                            Physics::Raycast(place + 0.4f * kUp, ahead, 0.7f).has_value();
        Road::Steer(ahead, Road::Runner()->IsGrounded() && (isGap || isStep));
        return false;
      },
      limit);
  Road::Steer({}, false);
  return isThere;
}

// Along the way of a tower's bots.
inline bool ClimbToTheTop(Road& game, double limit) {
  std::vector<Vec3> way;
  for (const Ref<AI_Waypoint>& waypoint : AI_Waypoint_Manager::Waypoints())
    way.push_back(waypoint->GetTransform().Position());
  return FollowWay(game, way, limit);
}

}  // namespace Game
