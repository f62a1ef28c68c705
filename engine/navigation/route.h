#pragma once

#include <DetourLocalBoundary.h>
#include <DetourPathCorridor.h>

#include <limits>
#include <memory>
#include <optional>
#include <vector>

#include "engine/navigation/navigation_data.h"

// The way of one agent from where it is to its goal. It plans anew when the agent is off the way.
class Route {
 public:
  Route();

  void SetGoal(const std::optional<Vec3>& goal);
  const std::optional<Vec3>& Goal() const { return _goal; }
  void PlanAnew() { _isPlanned = false; }

  // Once a frame. Planning costs most, so only some of all routes may do it in one frame.
  void Update(const std::shared_ptr<NavigationData>& data, const Vec3& position, int& plansLeft);

  bool HasWay() const { return !_corners.empty(); }
  float Remaining() const { return _remaining; }                 // the largest float without a way
  const std::vector<Vec3>& Corners() const { return _corners; }  // still ahead; the last: the end

  Vec3 OnGround(const Vec3& position) const;           // the same place, at the ground's height
  void AddWalls(dtLocalBoundary& walls, float range);  // edges of the mesh around the agent

  // A link whose start is the next corner. During a crossing the way goes on from the link's far
  // end, and the agent is not looked for on the mesh.
  struct Link {
    Vec3 start{0, 0, 0}, end{0, 0, 0};
  };
  const std::optional<Link>& NextLink() const { return _link; }
  void Cross();
  bool IsCrossing() const { return _isCrossing; }
  double CrossingSince() const { return _crossingSince; }  // game time
  void EndCrossing();

 private:
  bool Plan(const NavigationData::Place& from);
  bool Follow(const NavigationData::Place& place);
  void Straighten(const Vec3& position);

  std::optional<Vec3> _goal;
  std::shared_ptr<NavigationData> _data;
  dtPathCorridor _corridor;
  bool _isPlanned = false;
  float _beyond = 0;  // from the end of a shortened way to the goal

  std::vector<Vec3> _corners;
  float _remaining = std::numeric_limits<float>::max();
  std::optional<Link> _link;
  dtPolyRef _linkPolygon = 0;
  bool _isCrossing = false;
  double _crossingSince = 0;
};
