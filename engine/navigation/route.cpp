/*
 * Keeps one agent's way over a Detour mesh as a corridor of polygons. Update moves the corridor
 * along with the agent through Follow, or replaces it through Plan when the agent has strayed, and
 * Straighten then turns it into corners and a remaining length. Between Cross and EndCrossing the
 * corridor already starts at the link's far end, and the agent's position is not looked up on the
 * mesh.
 */
#include "engine/navigation/route.h"

#include <algorithm>
#include <limits>

#include "engine/core/clock.h"

namespace {

constexpr int kMostPolygons = 2048;
constexpr int kMostCorners = 256;
constexpr float kOffTheWay = 0.3f;
constexpr float kPassed = 0.05f;        // a corner this close lies behind
constexpr float kPlanAgainBefore = 20;  // the end of a way that stopped short of its goal
constexpr float kStraightenRange = 30;
constexpr Vec3 kBelowFeet{1, 8, 1}, kAround{4, 20, 4};

float FlatDistance(const Vec3& a, const Vec3& b) { return glm::length(Vec2(a.x - b.x, a.z - b.z)); }

}  // namespace

Route::Route() { _corridor.init(kMostPolygons); }

void Route::SetGoal(const std::optional<Vec3>& goal) {
  _goal = goal;
  // The old corners stay readable until the next Update, which replaces or clears them.
  _isPlanned = false;
  _remaining = std::numeric_limits<float>::max();
}

void Route::Update(const std::shared_ptr<NavigationData>& data, const Vec3& position,
                   int& plansLeft) {
  // Polygon references belong to one mesh, so new data voids the corridor and a crossing under
  // way.
  if (data != _data) {
    _data = data;
    _isPlanned = _isCrossing = false;
  }
  if (_isCrossing && !_isPlanned && _goal) {
    // A new goal meanwhile: the way to it begins where the link ends.
    std::optional<NavigationData::Place> end = _data->Nearest(_link->end, Vec3(1));
    // This plan is not counted against plansLeft.
    _isPlanned = end && Plan(*end);
  } else if (!_isCrossing) {
    std::optional<NavigationData::Place> place;
    if (_goal && _data) place = _data->Nearest(position, kBelowFeet);
    // The tall, narrow box goes first, so ground above or below the agent is preferred to ground
    // beside it.
    if (_goal && _data && !place) place = _data->Nearest(position, kAround);
    if (!place) {
      _isPlanned = false;
    } else if (!_isPlanned || !Follow(*place)) {
      if (plansLeft > 0) {
        --plansLeft;
        _isPlanned = Plan(*place);
      } else if (_isPlanned) {
        return;  // the old way serves until its turn comes
      }
    }
  }
  Straighten(position);
}

bool Route::Plan(const NavigationData::Place& from) {
  std::optional<NavigationData::Place> target = _data->Nearest(*_goal);
  if (target && !_data->AreJoined(from.polygon, target->polygon))
    target = _data->NearestReachable(*_goal, from.polygon);
  if (!target) return false;
  static thread_local std::vector<dtPolyRef> polygons(kMostPolygons);
  int count = 0;
  _data->Query().findPath(from.polygon, target->polygon, &from.position.x, &target->position.x,
                          &_data->Filter(), polygons.data(), &count, kMostPolygons);
  if (count == 0) return false;
  Vec3 end = target->position;
  // A path that cannot get to the target ends in another polygon. The way then stops at that
  // polygon's point closest to the target, and _beyond holds the gap. Otherwise end is the target
  // itself and _beyond is exactly 0, which Follow tests for.
  dtPolyRef last = polygons[static_cast<size_t>(count) - 1];
  if (last != target->polygon)
    _data->Query().closestPointOnPoly(last, &target->position.x, &end.x, nullptr);
  _beyond = glm::distance(end, target->position);
  // The reset must come first, because it cuts the corridor down to a single polygon.
  _corridor.reset(from.polygon, &from.position.x);
  _corridor.setCorridor(&end.x, polygons.data(), count);
  return true;
}

// False when the agent is no longer on its way.
bool Route::Follow(const NavigationData::Place& place) {
  dtNavMeshQuery& query = _data->Query();
  // The corridor's position slides along the mesh and stops at its edges, so a knock or teleport
  // shows as a gap between it and the agent.
  if (!_corridor.movePosition(&place.position.x, &query, &_data->Filter())) return false;
  const float* position = _corridor.getPos();
  Vec3 reached(position[0], position[1], position[2]);
  if (FlatDistance(reached, place.position) > kOffTheWay) return false;
  if (std::abs(reached.y - place.position.y) > 1) return false;
  // With 45 remaining, 30 of it beyond the end, only 15 of the shortened way is left, so it is
  // time to plan again.
  return _beyond == 0 || _remaining - _beyond > kPlanAgainBefore;
}

void Route::Straighten(const Vec3& position) {
  _corners.clear();
  _remaining = std::numeric_limits<float>::max();
  if (!_isCrossing) _link.reset();
  if (!_isPlanned) return;

  Vec3 points[kMostCorners];
  unsigned char flags[kMostCorners];
  dtPolyRef polygons[kMostCorners];
  int count = 0;
  dtNavMeshQuery& query = _data->Query();
  query.findStraightPath(_corridor.getPos(), _corridor.getTarget(), _corridor.getPath(),
                         _corridor.getPathCount(), &points[0].x, flags, polygons, &count,
                         kMostCorners);
  if (count == 0) return;

  // While crossing, the way begins at the link's far end.
  if (_isCrossing) _corners.push_back(_link->end);
  Vec3 feet = _isCrossing ? _link->end : points[0];
  for (int i = _isCrossing ? 1 : 0; i < count; ++i) {
    bool isLink = flags[i] & DT_STRAIGHTPATH_OFFMESH_CONNECTION;
    bool isLast = i == count - 1;
    // The start and corners already passed are skipped, but never the last point, so
    // _corners.front() below exists.
    if (_corners.empty() && !isLink && !isLast && FlatDistance(points[i], feet) < kPassed) continue;
    if (isLink && _corners.empty()) {
      const NavigationSource::Link& link = _data->LinkOf(polygons[i]);
      // A link can be entered from either end; the one nearer to this point becomes the start.
      bool isForward = glm::distance(points[i], link.start) <= glm::distance(points[i], link.end);
      _link = isForward ? Link{link.start, link.end} : Link{link.end, link.start};
      _linkPolygon = polygons[i];
    }
    _corners.push_back(points[i]);
  }
  // In a crossing the first stretch is measured from the agent itself, as feet is already the far
  // end.
  _remaining = _beyond + glm::distance(_isCrossing ? position : feet, _corners.front());
  for (size_t i = 1; i < _corners.size(); ++i)
    _remaining += glm::distance(_corners[i - 1], _corners[i]);
  // This shortens the corridor for later frames; the corners above are already set.
  if (!_isCrossing && !_link)
    _corridor.optimizePathVisibility(&_corners.front().x, kStraightenRange, &query,
                                     &_data->Filter());
}

Vec3 Route::OnGround(const Vec3& position) const {
  auto place = _data->Nearest(position, {0.1f, 2, 0.1f});
  return place ? Vec3(position.x, place->position.y, position.z) : position;
}

void Route::AddWalls(dtLocalBoundary& walls, float range) {
  walls.reset();
  walls.update(_corridor.getFirstPoly(), _corridor.getPos(), range, &_data->Query(),
               &_data->Filter());
}

void Route::Cross() {
  dtPolyRef sides[2];
  Vec3 start, end;
  // Success also cuts the corridor back to the part behind the link; without the link in the
  // corridor no crossing begins.
  if (!_link ||
      !_corridor.moveOverOffmeshConnection(_linkPolygon, sides, &start.x, &end.x, &_data->Query()))
    return;
  _isCrossing = true;
  _crossingSince = Clock::Time();
}

void Route::EndCrossing() {
  _isCrossing = false;
  _link.reset();
}
