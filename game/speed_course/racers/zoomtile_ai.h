#pragma once

#include "engine/core/task.h"
#include "game/npc/ai_component.h"
#include "game/npc/ai_types.h"

namespace Game {

class ZTL_AI_Boss_Zone;
class ZTL_Character;

enum class ZTL_AI_Type { Npc = 0, Boss = 10 };
ENUM_NAMES(ZTL_AI_Type, Npc, Boss)

// Makes an NPC a racer that runs lap after lap, or a boss that guards a zone.
class ZTL_AI : public AI_Component {
 public:
  bool IsInitialized() const { return _isInitialized; }  // some frames after its start
  void SwitchState(AI_State state);                      // only once initialized
  float AISize() const { return _size; }

  // ---- Racers
  bool FindsOwnPlace = false;  // else it begins where it was made
  static int RollNpcLevel();   // a random level for a racer of this world

  // ---- Bosses
  static constexpr float kWaitingDistance = 3;  // from a player who can't be hurt
  void SetLevelDesired(int level);              // before it is initialized
  bool IsVIP() const { return _isVIP; }         // hunts the player above all, and warns first
  bool StopWhenAttacking() const { return _type == ZTL_AI_Type::Boss; }
  void SetBossZone(const Ref<ZTL_AI_Boss_Zone>& zone);
  const Ref<ZTL_AI_Boss_Zone>& BossZone() const { return _bossZone; }
  bool IsInsideZone() const { return _isInsideZone; }
  const std::vector<Ref<ZTL_Character>>& Enemies() const { return _enemies; }  // in the zone
  const Ref<ZTL_Character>& Enemy() const { return _enemy; }                   // its target
  void SetEnemy(const Ref<ZTL_Character>& enemy);

  // The player is warned once per visit.
  bool ShouldWarnPlayer(const Ref<ZTL_Character>& racer) const;
  void MarkPlayerWarned(const Ref<ZTL_Character>& racer);
  void ResetPlayerWarning() { _warnedPlayer = nullptr; }
  void SetHarmless(bool on);  // neither strikes nor kills by touch

  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  Task<> Initialize();
  void InitializeRacer();
  void InitializeBoss();
  void InitStateMachine();

  void Npc_EventRevive();
  void Boss_EventPreventKilledBecauseImmortal();
  Vec3 PlaceNearPlayer() const;
  void BossZone_EventCharacterEnter(Ref<ZTL_Character> racer);
  void BossZone_EventCharaterExit(Ref<ZTL_Character> racer);

  ZTL_AI_Type _type = ZTL_AI_Type::Npc;
  bool _isVIP = false;
  bool _isLevelDesired = false;
  int _levelDesired = 10;
  float _attackRangeMultiplier = 1;
  float _size = 1;

  Ref<ZTL_Character> _racer;
  bool _isInitialized = false;

  Ref<ZTL_AI_Boss_Zone> _bossZone;
  bool _isInsideZone = false, _isHarmless = false;
  std::vector<Ref<ZTL_Character>> _enemies;  // in the order in which they came
  Ref<ZTL_Character> _enemy, _warnedPlayer;
  Vec3 _spawnPosition{0, 0, 0};
  Quat _spawnRotation{1, 0, 0, 0};
};

// Spawns the racers of a course.
class ZTL_AI_Manager : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  Ref<ZTL_AI> _prefab;
  int _count = 5;
};

}  // namespace Game
