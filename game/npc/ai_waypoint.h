#pragma once

#include <unordered_map>

#include "base/core/components/mono_cached.h"
#include "base/core/components/mono_singleton.h"
#include "game/npc/morph_color.h"

namespace Game {

enum class AI_Waypoint_Type {
  Normal = 0,
  WaitForDistance = 1,  // wait here until the next one comes near
  Morph = 2,
};
ENUM_NAMES(AI_Waypoint_Type, Normal, WaitForDistance, Morph)

// A flat box on the ground that NPCs come through, and those that may follow it.
class AI_Waypoint : public MonoCached {
 public:
  const std::vector<Ref<AI_Waypoint>>& Next() const { return _next; }
  void SetNext(std::vector<Ref<AI_Waypoint>> next) { _next = std::move(next); }
  AI_Waypoint_Type Type() const { return _type; }
  float Radius() const { return _radius; }  // of the wait
  MorphColor RequireColor() const { return _requireColor; }

  void SetSize(float x, float z);
  float CellSize() const { return std::max(_x, _z); }
  Vec3 GetPosition() const;  // anywhere in the box, another one each time
  Vec3 GetRandomPosition() const { return GetPosition(); }
  bool IsReached(const Vec3& point) const { return IsReachedExpanded(point, 0, 0); }
  bool IsReachedExpanded(const Vec3& point, float speed, float expandPerSpeed) const;

  void Describe(Fields& fields) override;

 private:
  std::vector<Ref<AI_Waypoint>> _next;
  AI_Waypoint_Type _type = AI_Waypoint_Type::Normal;
  float _x = 1, _z = 1;
  float _radius = 0;
  MorphColor _requireColor = MorphColor::None;
};

// All waypoints of a level.
class AI_Waypoint_Manager : public Parlex::MonoSingleton<AI_Waypoint_Manager> {
 public:
  static const std::vector<Ref<AI_Waypoint>>& Waypoints();  // empty without a manager

  // The nearest that can be reached without much climbing, else the nearest of all.
  Ref<AI_Waypoint> GetNearestWaypoint(const Vec3& point) const;
  Ref<AI_Waypoint> GetNearestWaypointY(const Vec3& point) const;  // the first that is as high up
  float GetWaypointScore(const Vec3& from, const Vec3& waypoint) const;  // less is better
  bool IsTooHigh(const Vec3& from, const Vec3& waypoint) const;

  // ---- Cells make the search fast in levels with many waypoints. They exist once they were built.
  void Construct();  // takes all waypoints below this object
  void BuildSpatialHash();
  void UpdateWaypointPosition(const Ref<AI_Waypoint>& waypoint);
  static int64_t PackKey(int cellX, int cellZ);

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;

 private:
  struct Best;
  int CellOf(float place) const;
  void PutIntoCell(size_t index);

  std::vector<Ref<AI_Waypoint>> _waypoints;
  float _cellSize = 15;       // 0: by the largest waypoint
  int _maxSearchRadius = -1;  // in cells; -1: everywhere
  float _maxUpwardHeightDelta = 7.5f;
  float _heightPriorityWeight = 6;

  std::unordered_map<int64_t, std::vector<size_t>> _spatialHash;
  std::vector<Vec3> _positions;
  std::vector<int64_t> _indexCellKey;
  int _minCx = 0, _maxCx = 0, _minCz = 0, _maxCz = 0;
};

}  // namespace Game
