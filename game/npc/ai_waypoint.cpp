#include "game/npc/ai_waypoint.h"

#include <limits>

#include "engine/core/random.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(AI_Waypoint, "Game.AI_Waypoint", MonoCached);
REGISTER_TYPE(AI_Waypoint_Manager, "Game.AI_Waypoint_Manager", Parlex::MonoBase)
    .Callable("Construct", &AI_Waypoint_Manager::Construct);

// ---- One waypoint

void AI_Waypoint::Describe(Fields& fields) {
  fields("_next", _next);
  fields("_type", _type);
  fields("_x", _x);
  fields("_z", _z);
  fields("_radius", _radius);
  fields("_requireColor", _requireColor);
}

void AI_Waypoint::SetSize(float x, float z) {
  _x = x;
  _z = z;
}

Vec3 AI_Waypoint::GetPosition() const {
  float x = Random::Global().Range(-0.4f, 0.4f), z = Random::Global().Range(-0.4f, 0.4f);
  return GetTransform().PointToWorld({x * _x, 0, z * _z});
}

bool AI_Waypoint::IsReachedExpanded(const Vec3& point, float speed, float expandPerSpeed) const {
  const Vec3 local = GetTransform().PointToLocal(point);
  const float more = speed * expandPerSpeed;
  return std::abs(local.x) <= _x * 0.5f + more && std::abs(local.z) <= _z * 0.5f + more;
}

// ---- All of them

// Keeps the best of what it is shown; the first one among equals.
struct AI_Waypoint_Manager::Best {
  const AI_Waypoint_Manager& manager;
  const Vec3& from;
  Ref<AI_Waypoint> any, reachable;
  float leastOfAll = std::numeric_limits<float>::max(), least = leastOfAll;

  void See(const Ref<AI_Waypoint>& waypoint, const Vec3& position) {
    const float score = manager.GetWaypointScore(from, position);
    if (score < leastOfAll) {
      leastOfAll = score;
      any = waypoint;
    }
    if (score < least && !manager.IsTooHigh(from, position)) {
      least = score;
      reachable = waypoint;
    }
  }
  const Ref<AI_Waypoint>& Get() const { return reachable ? reachable : any; }
};

void AI_Waypoint_Manager::Describe(Fields& fields) {
  fields("_waypoints", _waypoints);
  fields("_cellSize", _cellSize);
  fields("_maxSearchRadius", _maxSearchRadius);
  fields("_maxUpwardHeightDelta", _maxUpwardHeightDelta);
  fields("_heightPriorityWeight", _heightPriorityWeight);
}

const std::vector<Ref<AI_Waypoint>>& AI_Waypoint_Manager::Waypoints() {
  static const std::vector<Ref<AI_Waypoint>> none;
  Ref<AI_Waypoint_Manager> manager = Instance();
  return manager ? manager->_waypoints : none;
}

float AI_Waypoint_Manager::GetWaypointScore(const Vec3& from, const Vec3& waypoint) const {
  const Vec3 way = waypoint - from;
  return way.x * way.x + way.z * way.z + _heightPriorityWeight * way.y * way.y;
}
bool AI_Waypoint_Manager::IsTooHigh(const Vec3& from, const Vec3& waypoint) const {
  return waypoint.y - from.y > _maxUpwardHeightDelta;
}

Ref<AI_Waypoint> AI_Waypoint_Manager::GetNearestWaypoint(const Vec3& point) const {
  Best best{*this, point};
  if (!_spatialHash.empty() && _positions.size() == _waypoints.size()) {
    const int cx = CellOf(point.x), cz = CellOf(point.z);
    int radius = _maxSearchRadius;
    if (radius <= 0)
      radius = std::max({std::abs(cx - _minCx), std::abs(cx - _maxCx), std::abs(cz - _minCz),
                         std::abs(cz - _maxCz)});
    for (int ring = 0; ring <= radius; ++ring) {
      for (int x = cx - ring; x <= cx + ring; ++x)
        for (int z = cz - ring; z <= cz + ring; ++z) {
          // Inside the ring everything was looked at before.
          if (std::max(std::abs(x - cx), std::abs(z - cz)) < ring) continue;
          auto cell = _spatialHash.find(PackKey(x, z));
          if (cell == _spatialHash.end()) continue;
          for (size_t index : cell->second)
            if (_waypoints[index]) best.See(_waypoints[index], _positions[index]);
        }
      if (best.Get()) return best.Get();
    }
  }
  for (const Ref<AI_Waypoint>& waypoint : _waypoints)
    if (waypoint) best.See(waypoint, waypoint->GetTransform().Position());
  return best.Get();
}

Ref<AI_Waypoint> AI_Waypoint_Manager::GetNearestWaypointY(const Vec3& point) const {
  for (const Ref<AI_Waypoint>& waypoint : _waypoints)
    if (waypoint && waypoint->GetTransform().Position().y >= point.y) return waypoint;
  return {};
}

// ---- Cells

int64_t AI_Waypoint_Manager::PackKey(int cellX, int cellZ) {
  return static_cast<int64_t>(static_cast<uint64_t>(static_cast<int64_t>(cellX)) << 32 |
                              static_cast<uint32_t>(cellZ));
}

int AI_Waypoint_Manager::CellOf(float place) const {
  return ToInt(static_cast<double>(std::floor(place / (_cellSize <= 0 ? 1 : _cellSize))));
}

void AI_Waypoint_Manager::Construct() {
  _waypoints = Owner().GetAllInChildren<AI_Waypoint>();
  BuildSpatialHash();
}

void AI_Waypoint_Manager::BuildSpatialHash() {
  _spatialHash.clear();
  _positions.assign(_waypoints.size(), Vec3(0));
  _indexCellKey.assign(_waypoints.size(), 0);
  _minCx = _maxCx = _minCz = _maxCz = 0;
  if (_waypoints.empty()) return;
  if (_cellSize <= 0) {
    _cellSize = 0.001f;
    for (const Ref<AI_Waypoint>& waypoint : _waypoints)
      if (waypoint) _cellSize = std::max(_cellSize, waypoint->CellSize());
  }
  _minCx = _minCz = std::numeric_limits<int>::max();
  _maxCx = _maxCz = std::numeric_limits<int>::min();
  for (size_t i = 0; i < _waypoints.size(); ++i)
    if (_waypoints[i]) PutIntoCell(i);
}

void AI_Waypoint_Manager::PutIntoCell(size_t index) {
  _positions[index] = _waypoints[index]->GetTransform().Position();
  const int cx = CellOf(_positions[index].x), cz = CellOf(_positions[index].z);
  _minCx = std::min(_minCx, cx);
  _maxCx = std::max(_maxCx, cx);
  _minCz = std::min(_minCz, cz);
  _maxCz = std::max(_maxCz, cz);
  _indexCellKey[index] = PackKey(cx, cz);
  _spatialHash[_indexCellKey[index]].push_back(index);
}

void AI_Waypoint_Manager::UpdateWaypointPosition(const Ref<AI_Waypoint>& waypoint) {
  const auto found = std::ranges::find(_waypoints, waypoint);
  if (!waypoint || found == _waypoints.end() || _positions.size() != _waypoints.size()) return;
  const size_t index = static_cast<size_t>(found - _waypoints.begin());
  auto cell = _spatialHash.find(_indexCellKey[index]);
  if (cell != _spatialHash.end() && std::erase(cell->second, index) > 0 && cell->second.empty())
    _spatialHash.erase(cell);
  PutIntoCell(index);
}

}  // namespace Game
