#pragma once

#include "base/core/components/mono_cached.h"

class CrowdAgent;
class PathFollower;

namespace Game {

class Character;

// Asks an agent for the way. The agent never moves the NPC itself. All functions also work without
// an agent.
class AI_Pathfinding : public Parlex::MonoCachedFast {
 public:
  // The agent's switch; the component has its own.
  virtual bool IsEnabled() const = 0;
  virtual void SetEnabled(bool enabled) = 0;
  virtual void SetDestination(const Vec3& destination) = 0;
  virtual Vec3 GetDesiredVelocity() = 0;
  virtual bool IsTraversingLink() { return false; }
  virtual void SyncSpeed(float /*speed*/) {}
  virtual float GetRemainingDistance() { return 0; }
};

// Takes the shortest way, through other characters if need be.
class AI_Pathfinding_Astar : public AI_Pathfinding {
 public:
  bool IsEnabled() const override;
  void SetEnabled(bool enabled) override;
  void SetDestination(const Vec3& destination) override;
  Vec3 GetDesiredVelocity() override;
  void SyncSpeed(float speed) override;
  float GetRemainingDistance() override;
  bool HasReachedDestination() const;

  void OnCreate() override;

 private:
  Ref<PathFollower> _aiPath;
};

// Goes around other characters. While it crosses a link its character is carried.
class AI_Pathfinding_AgentNavigation : public AI_Pathfinding {
 public:
  bool IsEnabled() const override;
  void SetEnabled(bool enabled) override;
  void SetDestination(const Vec3& destination) override;
  Vec3 GetDesiredVelocity() override;
  bool IsTraversingLink() override;
  void SyncSpeed(float speed) override;
  float GetRemainingDistance() override;

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  Ref<CrowdAgent> _agent;
  Ref<Game::Character> _character;
};

}  // namespace Game
