#pragma once

#include <optional>

#include "base/core/components/mono_cached.h"
#include "base/core/state/state_machine.h"
#include "engine/core/task.h"
#include "game/character/motor/character_kc_input.h"
#include "game/npc/ai_types.h"

namespace Game {

class AI_Attack;
class AI_Avoidance;
class AI_Battle;
class AI_Follow_Waypoint;
class AI_Pathfinding;
class AI_State_Chase;
class AI_State_Idle;
class Character;
struct Event_AI_RollingWeapon_Start;

// Steers a character that nobody plays. Every frame its state says where to go, and the resulting
// input goes to the character's controller.
class AI : public Parlex::MonoCachedFast {
 public:
  static constexpr float REACHED_THRESHOLD = 0.5f;  // metres
  static constexpr float LADDER_REACHED_Y = 2.5f;   // goals this much higher never count as reached

  // ---- Its character and its parts; any part may be missing
  const Ref<Game::Character>& Character() const { return _character; }
  const Ref<AI_Avoidance>& Avoidance() const { return _avoidance; }
  const Ref<AI_Follow_Waypoint>& FollowWaypoint() const { return _followWaypoint; }
  const Ref<AI_Attack>& Attack() const { return _attack; }
  const Ref<AI_Battle>& Battle() const { return _battle; }
  float TurnSpeed() const { return _turnSpeed; }

  // What kind of NPC it is from now on. Spawners set this before the first frame.
  void SetType(AI_Type type);
  AI_Type Type() const { return _type; }

  // ---- What it does
  AI_State State() const;
  void SetState(AI_State state);  // starts it again when it is the same
  void SwitchState(AI_State state) { SetState(state); }
  // Exists once the AI has started.
  Parlex::StateMachine<AI_State>* StateMachine() { return _stateMachine.get(); }

  void Idle();  // until it stands on the ground
  void IdleWaitForDistance(const Ref<Transform>& target, float distance);  // ten seconds at most
  void Chase(const Ref<Transform>& target);
  void Chase(const Vec3& destination);
  Vec3 PositionDestination() const;
  Event<> EventIdleComplete, EventChaseComplete;
  bool UsePathfinding = false;      // while it chases
  bool UseVelocityReached = false;  // the faster it is, the earlier it has arrived
  bool SteersFalls = false;         // to land where it wants to go
  // Without it, a boss rests on weak devices while nobody sees it. Warriors in their arena always
  // rest then.
  bool HuntsUnseen = false;

  // ---- Steering, for its states: each call is one frame's
  bool MoveToGoal(bool usePathfinding);  // true: it is there
  bool MoveTo(const Vec3& destination, bool usePathfinding, bool useVelocityReached);
  void LookAt(const Vec3& point);  // while it stands or steps back
  void JumpIfNecessary();
  bool IsLadderAhead() const;
  void ClearMove() { _input.Clear(); }
  void SetExternalMove(const Vec3& move) { _externalMove = move; }  // instead of its own input
  void ClearExternalMove();
  void InvalidatePathfindingDestination();  // the next move sends the goal again
  void DisablePathfinding();                // for good

  // ---- Death and life: dead NPCs come back near the player
  void Revive();
  void Teleport() { Revive(); }
  void ReleaseReviveEvent();  // other code revives it from now on
  void WakeUp();              // from its rest; it may rest again in its arena
  int CheckpointAroundPlayerRange() const { return _checkpointAroundPlayerRange; }
  void SetCheckpointAroundPlayerRange(int range) { _checkpointAroundPlayerRange = range; }
  // Racers this many checkpoints away from the player are brought back, too.
  void SetTeleportIfFartherThanOverride(int checkpoints) { _teleportIfFartherThan = checkpoints; }
  void ClearTeleportIfFartherThanOverride() { _teleportIfFartherThan.reset(); }

  bool IsModeCarpet() const;

  void Describe(Fields& fields) override;
  // Starts after the character has found its parts.
  int ExecutionOrder() const override { return UpdateOrder::Minds; }
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  bool IsClose(const Vec3& way, bool withPath, bool useVelocityReached) const;
  void SendGoal(const Vec3& destination);
  bool FollowPath();
  Vec3 SteerTowards(const Vec3& way) const;
  Vec3 PushTowardsLanding(const Vec3& way) const;
  void ReviveIfFarFromPlayer();
  Task<> ReviveNextFrame();
  void SetAwake(bool on);
  Task<> Rest();
  void GiveInput();
  void Halt();
  bool FacesItsWay() const;

  void OnDead();
  void OnRevive();
  void OnCarpetModeChanged(bool on);
  void OnVisibleChanged(const bool& visible);
  void OnRollingWeapon(const Event_AI_RollingWeapon_Start*);

  Ref<AI_Avoidance> _avoidance;
  Ref<AI_Follow_Waypoint> _followWaypoint;
  Ref<AI_Attack> _attack;
  Ref<AI_Battle> _battle;
  Ref<Game::Character> _character;
  float _turnSpeed = 120;  // radians a second
  AI_Type _type = AI_Type::None;
  int _checkpointAroundPlayerRange = 3;
  std::optional<int> _teleportIfFartherThan;

  CharacterKCInputAI _input;  // kept from frame to frame
  std::optional<Vec3> _externalMove;
  Task<> _revival, _rest;
  std::unique_ptr<Parlex::StateMachine<AI_State>> _stateMachine;
  std::shared_ptr<AI_State_Idle> _stateIdle;
  std::shared_ptr<AI_State_Chase> _stateChase;

  Ref<Transform> _targetTrans;
  Vec3 _targetPos{0, 0, 0};
  Ref<AI_Pathfinding> _pathfinding;
  bool _pathfindingDisabled = false;
  std::optional<Vec3> _lastPathfindingDestination;
};

}  // namespace Game
