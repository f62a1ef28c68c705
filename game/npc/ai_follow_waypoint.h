#pragma once

#include "game/npc/ai_component.h"

namespace Game {

class AI_Waypoint;
class Character;

// Leads an NPC from waypoint to waypoint, and back to the player when it is stuck.
class AI_Follow_Waypoint : public AI_Component {
 public:
  const Ref<AI_Waypoint>& Waypoint() const { return _waypoint; }
  const Ref<AI_Waypoint>& Next() const { return _next; }
  const Ref<AI_Waypoint>& Previous() const { return _prev; }
  int GetIndexWaypoint() const;  // of all; 0 without one
  // Within Factory_AI::AttackRangeOverlapse of this NPC.
  Ref<Game::Character> FindNearestAttackableCharacter();

  // ---- For NPCs that never stop
  bool UsePassThrough = false;              // no rest at a waypoint
  bool UseSpeedExpandedReach = false;       // the faster, the earlier it is reached
  bool UseWaypointCrossingAdvance = false;  // past it on either side is enough

  void FollowNearestWaypoint();
  void FollowNextWaypoint();
  void FollowPreviousWaypoint();
  void FollowWaypoint();

  void Tick() override;  // every frame by its AI
  void OnStart() override;

 private:
  bool Follows();
  Vec3 Place();
  void Enter(const Ref<AI_Waypoint>& waypoint, const Ref<AI_Waypoint>& previous);
  bool IsHeld();
  bool HasArrived(const Vec3& before);
  bool HasPassedWaypointPlane();
  bool IsOverhead();
  void StepAside();
  void ReviveIfStuck();

  void OnRevive();
  void OnIdleComplete();
  void OnChaseComplete();

  Ref<AI_Waypoint> _prev, _waypoint, _next;  // the next one once it is chosen
  Vec3 _place{0, 0, 0};                      // in the last frame
  Vec3 _lastPosition{0, 0, 0};               // at the last look whether it is stuck
  float _stuckTimer = 0;
  float _stuckCheckInterval = 5;  // seconds
  bool _wasNearWaypoint = false;
  bool _advancedThisFrame = false;
  bool _isAtEnd = false;  // at a waypoint without a next one
};

}  // namespace Game
