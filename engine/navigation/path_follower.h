#pragma once

#include <memory>
#include <optional>

#include "engine/scene/component.h"

class Route;

// Finds the way to a goal from wherever its object is. The follower moves its object itself, or
// other code reads the velocity and does so. It plans anew by itself after a knock or a
// teleport and keeps its goal while disabled.
class PathFollower : public Component {
 public:
  PathFollower();
  ~PathFollower() override;
  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

  // A goal off the mesh is replaced by the nearest point on it, one out of reach by the nearest
  // that can be reached. Setting the same goal again changes nothing.
  void SetDestination(const Vec3& destination);
  void ClearDestination();

  Vec3 DesiredVelocity() const { return _desiredVelocity; }
  float RemainingDistance() const;  // the largest float without a path
  bool Reached() const { return _reached; }

  void SetMaxSpeed(float speed) { _maxSpeed = speed; }
  void SetMovesObject(bool moves) { _movesObject = moves; }

 private:
  friend class NavigationWorld;
  void Move(float seconds);

  float _maxSpeed = 3.5f;
  float _turnSpeed = 360;  // degrees a second, when it moves its object
  bool _movesObject = false;

  std::unique_ptr<Route> _route;
  Vec3 _desiredVelocity{0, 0, 0};
  Vec3 _lastPosition{0, 0, 0};
  bool _reached = false;
};
