#pragma once

#include <memory>
#include <optional>

#include "engine/scene/component.h"

class Route;

// Finds the way to a goal and around the other agents. It doesn't move the character: its owner
// reads the velocity and reports after every frame where the character really is.
class CrowdAgent : public Component {
 public:
  CrowdAgent();
  ~CrowdAgent() override;
  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

  // As in PathFollower.
  void SetDestination(const Vec3& destination);

  Vec3 DesiredVelocity() const { return _desiredVelocity; }
  float RemainingDistance() const;  // the largest float while it is stopped or has no path
  bool Reached() const { return RemainingDistance() <= 0.5f; }
  bool IsStopped() const { return _stopped; }  // begins a frame after the arrival

  void SetMaxSpeed(float speed) { _maxSpeed = speed; }

  void SetPosition(const Vec3& position);  // where the character is; by default at its transform
  void SetVelocity(const Vec3& velocity);

  // With the switch on, the agent stops at a link and waits until the game has carried the
  // character across and ends the crossing. Without it the agent walks straight on.
  bool HandsOverLinks() const { return _handsOverLinks; }
  void SetHandsOverLinks(bool handsOver) { _handsOverLinks = handsOver; }
  bool TraversingLink() const { return _traversingLink; }
  void EndLink();
  Vec3 LinkStart() const { return _linkStart; }
  Vec3 LinkEnd() const { return _linkEnd; }

 private:
  friend class NavigationWorld;
  Vec3 Position() const;

  float _maxSpeed = 3.5f;
  float _radius = 0.3f;
  float _height = 1.7f;
  bool _handsOverLinks = false;

  std::unique_ptr<Route> _route;
  std::optional<Vec3> _position;
  Vec3 _velocity{0, 0, 0};
  Vec3 _desiredVelocity{0, 0, 0};
  bool _arrived = false, _stopped = false;
  bool _traversingLink = false;
  Vec3 _linkStart{0, 0, 0}, _linkEnd{0, 0, 0};
};
