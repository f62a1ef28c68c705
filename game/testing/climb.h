#pragma once

#include "engine/core/clock.h"
#include "engine/physics/physics.h"
#include "game/npc/ai_waypoint.h"
#include "game/testing/road.h"

namespace Game {

// Walks the player from point to point with the keys, with jumps over gaps and up steps.
class WayUp {
 public:
  explicit WayUp(std::vector<Vec3> points) : _points(std::move(points)) {}

  // The way of a tower's bots, from its first waypoint on.
  static std::vector<Ref<AI_Waypoint>> WaypointsOfBots() {
    std::vector<Ref<AI_Waypoint>> all{AI_Waypoint_Manager::Waypoints().front()};
    while (!all.back()->Next().empty()) all.push_back(all.back()->Next().front());
    return all;
  }
  static std::vector<Vec3> OfBots() {
    std::vector<Vec3> points;
    for (const Ref<AI_Waypoint>& waypoint : WaypointsOfBots())
      points.push_back(waypoint->GetTransform().Position());
    return points;
  }

  size_t Next() const { return _next; }

  // Presses the keys for the next frame; returns false at the last point.
  bool Step() {
    const Vec3 place = Road::RunnersPlace();
    const Vec3 goal = _points[_next] - place;
    if (std::hypot(goal.x, goal.z) < 0.7f && std::abs(goal.y) < 1)
      return _next + 1 < _points.size() && ++_next;

    const Vec3 ahead = glm::normalize(Vec3(goal.x, 0, goal.z));
    const bool isGap = !Physics::Raycast(place + 0.5f * kUp + 0.5f * ahead, -kUp, 1);
    const bool isStep = goal.y > 0.3f && goal.y < 2 &&
                        Physics::Raycast(place + 0.4f * kUp, ahead, 0.7f).has_value();
    Road::Steer(ahead, Road::Runner()->IsGrounded() && (isGap || isStep));
    return true;
  }

  // After a fall: goes on at the nearest point of this height.
  void FindNext() {
    const Vec3 place = Road::RunnersPlace();
    const auto nearest = std::ranges::min_element(_points, {}, [&](const Vec3& point) {
      return glm::length((point - place) * Vec3(1, 6, 1));
    });
    _next = static_cast<size_t>(nearest - _points.begin());
  }

 private:
  std::vector<Vec3> _points;
  size_t _next = 0;
};

// The camera's flight to a tower ends where the game begins.
inline void ExpectNoCut(Road& game, double seconds) {
  const Transform& eye = Camera::Main()->GetTransform();
  for (double end = Clock::Time() + seconds; Clock::Time() < end;) {
    const Vec3 place = eye.Position(), view = eye.Forward();
    game.Frame();
    EXPECT_LT(glm::distance(eye.Position(), place), 0.5f);
    EXPECT_LT(Angle(eye.Forward(), view), 3);
  }
}

// Returns false when the player doesn't reach the last point in time.
inline bool FollowWay(Road& game, const std::vector<Vec3>& points, double limit) {
  WayUp way(points);
  const bool isThere = game.Until([&] { return !way.Step(); }, limit);
  Road::Steer({}, false);
  return isThere;
}

inline bool ClimbToTheTop(Road& game, double limit) {
  return FollowWay(game, WayUp::OfBots(), limit);
}

}  // namespace Game
