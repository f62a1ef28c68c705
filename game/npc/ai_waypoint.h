#pragma once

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

// A flat box on the ground that NPCs walk through, and the waypoints that may follow it: one that
// is listed twice is chosen twice as often.
class AI_Waypoint : public MonoCached {
 public:
  const std::vector<Ref<AI_Waypoint>>& Next() const { return _next; }
  void SetNext(std::vector<Ref<AI_Waypoint>> next) { _next = std::move(next); }
  AI_Waypoint_Type Type() const { return _type; }
  float Radius() const { return _radius; }  // how near the next one must come to end a wait
  MorphColor RequireColor() const { return _requireColor; }

  void SetSize(float x, float z);
  float CellSize() const { return std::max(_x, _z); }
  Vec3 GetPosition() const;  // anywhere in the box, another one each time
  Vec3 GetRandomPosition() const { return GetPosition(); }
  bool IsReached(const Vec3& point) const { return IsReachedExpanded(point, 0, 0); }
  bool IsReachedExpanded(const Vec3& point, float speed, float expandPerSpeed) const {
    return IsPassed(point, point, speed, expandPerSpeed);
  }
  // Whether it is reached anywhere between two points: at few frames a second, fast racers step
  // over it.
  bool IsPassed(const Vec3& from, const Vec3& to, float speed, float expandPerSpeed) const;

  void Describe(Fields& fields) override;

 protected:
  float _spread = 0.4f;  // how far from its middle positions are drawn, as a share of the box

 private:
  std::vector<Ref<AI_Waypoint>> _next;
  AI_Waypoint_Type _type = AI_Waypoint_Type::Normal;
  float _x = 1, _z = 1;
  bool _isExact = false;  // fast racers have to come here, too, instead of turning before it
  float _radius = 0;
  MorphColor _requireColor = MorphColor::None;
};

// All waypoints of a level.
class AI_Waypoint_Manager : public Parlex::MonoSingleton<AI_Waypoint_Manager> {
 public:
  static const std::vector<Ref<AI_Waypoint>>& Waypoints();  // empty without a manager

  // The nearest that can be reached without much climbing, else the nearest of all.
  Ref<AI_Waypoint> GetNearestWaypoint(const Vec3& point) const;
  // The first in the list that isn't below this point; none if all are.
  Ref<AI_Waypoint> GetNearestWaypointY(const Vec3& point) const;
  float GetWaypointScore(const Vec3& from, const Vec3& waypoint) const;  // the lower, the better
  bool IsTooHigh(const Vec3& from, const Vec3& waypoint) const;

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;

 private:
  std::vector<Ref<AI_Waypoint>> _waypoints;
  float _maxUpwardHeightDelta = 7.5f;
  float _heightPriorityWeight = 6;
};

}  // namespace Game
