#pragma once

#include "game/npc/ai_waypoint.h"
#include "game/obstacle_course/obby_events.h"

namespace Obby {

class AI;
class EasyObby_Character;

// The way from one checkpoint to the next, as bots take it.
class EasyObby_Stage : public Parlex::MonoCached {
 public:
  const std::vector<Ref<Game::AI_Waypoint>>& AIWaypoints() const { return _aiWaypoints; }

  void Describe(Fields& fields) override { fields("_aiWaypoints", _aiWaypoints); }

 private:
  std::vector<Ref<Game::AI_Waypoint>> _aiWaypoints;  // the first is where they begin
};

// Spawns the bots.
class EasyObby_AI : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  Ref<SceneObject> _aiPrefab;
  int _count = 5;
  int _checkpointRangeAroundPlayer = 2;
};

// Leads a bot along the course, never far from the player: one that dies, gets stuck or finishes
// far ahead goes on at a checkpoint near the player's.
class EasyObby_Character_AI : public Component {
 public:
  static constexpr float STUCK_DURATION = 2;  // seconds
  static constexpr float STUCK_MOVE_THRESHOLD = 0.5f;

  void SetCheckpointRange(int range) { _checkpointRange = std::max(range, 0); }

  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  std::pair<int, int> CheckpointsNearPlayer() const;
  Ref<Obby_Checkpoint> PickCheckpointNearPlayer() const;
  static bool IsBesidePlayer(const Obby_Checkpoint& checkpoint);
  void ReviveNearPlayer();
  void OnRestart(const Event_Obby_Restart*);
  void OnDead();
  void HeadForNextCheckpoint();
  void ChaseWaypoint();
  void ChaseNextCheckpoint();
  void OnChaseComplete();

  Ref<AI> _AI;
  Ref<EasyObby_Character> _character;
  int _checkpointRange = 2;
  bool _isPlaced = false;  // for the first time
  Ref<Game::AI_Waypoint> _waypoint;
  bool _waypointChasing = false;     // false: begins the stage's way anew
  std::optional<Vec3> _stuckAnchor;  // where it has been since the timer began
  float _stuckTimer = 0;
};

}  // namespace Obby
