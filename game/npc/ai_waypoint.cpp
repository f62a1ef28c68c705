/*
 * Gives NPCs places to walk to and tells when they have got there. A waypoint measures in its own
 * transform's space, so its box may be turned, and it leaves height out when it tests a passage.
 * The manager searches its list in order, skips empty entries, and weighs height separately from
 * distance on the ground.
 */
#include "game/npc/ai_waypoint.h"

#include <limits>

#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "engine/physics/shape_maths.h"

namespace Game {

REGISTER_TYPE(AI_Waypoint, "Game.AI_Waypoint", MonoCached);
REGISTER_TYPE(AI_Waypoint_Manager, "Game.AI_Waypoint_Manager", Parlex::MonoBase);

// ---- One waypoint

void AI_Waypoint::Describe(Fields& fields) {
  fields("_next", _next);
  fields("_type", _type);
  fields("_x", _x);
  fields("_z", _z);
  fields("_isExact", _isExact);
  fields("_radius", _radius);
  fields("_requireColor", _requireColor);
}

void AI_Waypoint::SetSize(float x, float z) {
  _x = x;
  _z = z;
}

Vec3 AI_Waypoint::GetPosition() const {
  // With a spread of 0.4 and a width of 10, points lie up to 4 from the middle, which keeps them 1
  // inside the edge.
  const float x = Random::Global().Range(-_spread, _spread);
  const float z = Random::Global().Range(-_spread, _spread);
  return GetTransform().PointToWorld({x * _x, 0, z * _z});
}

bool AI_Waypoint::IsPassed(const Vec3& from, const Vec3& to, float speed,
                           float expandPerSpeed) const {
  const float more = _isExact ? 0 : speed * expandPerSpeed;
  const auto toSquare = [&](const Vec3& point) {  // from -1 to 1
    const Vec3 local = GetTransform().PointToLocal(point);
    // Half the size plus the margin becomes 1: with a width of 4 and a margin of 1, a point 2.4
    // from the middle gives 0.8 and is inside.
    return Vec3(local.x / (_x * 0.5f + more), 0, local.z / (_z * 0.5f + more));
  };
  const auto isInside = [](const Vec3& point) {
    return std::abs(point.x) <= 1 && std::abs(point.z) <= 1;
  };
  const Vec3 end = toSquare(to);
  // A step from -3 to 3 straight across has both ends outside, but its point nearest the middle is
  // 0, so it counts.
  return isInside(end) || isInside(NearestOnSegment({0, 0, 0}, toSquare(from), end));
}

// ---- All of them

void AI_Waypoint_Manager::Describe(Fields& fields) {
  fields("_waypoints", _waypoints);
  fields("_maxUpwardHeightDelta", _maxUpwardHeightDelta);
  fields("_heightPriorityWeight", _heightPriorityWeight);
}

const std::vector<Ref<AI_Waypoint>>& AI_Waypoint_Manager::Waypoints() {
  // The result is a reference, so the empty list must outlive the call.
  static const std::vector<Ref<AI_Waypoint>> none;
  Ref<AI_Waypoint_Manager> manager = Instance();
  return manager ? manager->_waypoints : none;
}

float AI_Waypoint_Manager::GetWaypointScore(const Vec3& from, const Vec3& waypoint) const {
  const Vec3 way = waypoint - from;
  // With a weight of 6, a way of 3 and 4 on the ground and 2 in height scores 9 + 16 + 24 = 49.
  return way.x * way.x + way.z * way.z + _heightPriorityWeight * way.y * way.y;
}
bool AI_Waypoint_Manager::IsTooHigh(const Vec3& from, const Vec3& waypoint) const {
  // Only climbing counts; a waypoint far below is never too high.
  return waypoint.y - from.y > _maxUpwardHeightDelta;
}

Ref<AI_Waypoint> AI_Waypoint_Manager::GetNearestWaypoint(const Vec3& point) const {
  Ref<AI_Waypoint> any, reachable;  // the first one among equals
  float leastOfAll = std::numeric_limits<float>::max(), least = leastOfAll;
  for (const Ref<AI_Waypoint>& waypoint : _waypoints) {
    if (!waypoint) continue;
    const Vec3& place = waypoint->GetTransform().Position();
    const float score = GetWaypointScore(point, place);
    if (score < leastOfAll) {
      leastOfAll = score;
      any = waypoint;
    }
    // Tracked apart from the overall best, so that a near but too high waypoint can't hide a
    // farther one within reach.
    if (score < least && !IsTooHigh(point, place)) {
      least = score;
      reachable = waypoint;
    }
  }
  return reachable ? reachable : any;
}

Ref<AI_Waypoint> AI_Waypoint_Manager::GetNearestWaypointY(const Vec3& point) const {
  // The order of the list decides here, not the distance.
  for (const Ref<AI_Waypoint>& waypoint : _waypoints)
    if (waypoint && waypoint->GetTransform().Position().y >= point.y) return waypoint;
  return {};
}

}  // namespace Game
