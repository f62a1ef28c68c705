#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/pool/pool_prefab.h"
#include "base/core/state/state_machine.h"
#include "engine/physics/contact.h"
#include "game/speed_course/course_events.h"

namespace Game {

class AI;
class Character;
class Character_Attack;
class Character_Skin;
class ZTL_AI;
class ZTL_MinigameEvent_BotStand;

enum class ZTL_MiniBoss_Behavior { Roam = 0, ChasePlayer = 1 };
enum class ZTL_MiniBoss_State { Idle = 0, Roam = 10, ChasePlayer = 20, Exploding = 30 };

// The small enemy of the timed event. One hit by the player beats it and pays cups; otherwise it
// explodes and kills all characters nearby.
class ZTL_MinigameEvent_MiniBoss : public Component {
 public:
  // Begins a new life, which ends in an explosion after its lifetime, unless that is 0.
  void Init(const Shared<ZTL_MinigameEvent_Config>& config, const Vec3& position,
            ZTL_MiniBoss_Behavior behavior, float lifetime);
  void SetPool(const Shared<Parlex::PoolPrefabConfig>& pool) { _pool = pool; }
  void SetOwnerStand(const Ref<ZTL_MinigameEvent_BotStand>& stand) { _ownerStand = stand; }
  void OnChildTriggerEnter(const Ref<Collider>& other);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

 private:
  using State = ZTL_MiniBoss_State;

  void AddStates();
  void StandBy();
  void StandStill();
  void Roam();
  void ChasePlayer();
  void BeginExploding();
  void Explode();
  void SetExplodingOutline(bool on);
  void OnSkinLoaded(Ref<Character_Skin> skin);

  bool IsAiReady() const;
  Ref<AI> Brain() const;
  Vec3 Place() const;
  Ref<Character_Skin> Skin() const;
  bool IsAlive() const { return _started && !_killed; }
  void RequestExplode();
  void ArmDelayedExplode();
  void Detonate();
  void SpawnExplosionEffect();
  void LeaveStand();
  void ReleaseToPool();

  void OnBossPhase(const Event_ZTL_MinigameEvent_BossPhaseChange* event);
  void OnEventEnd(const Event_ZTL_MinigameEvent_End*) { ArmDelayedExplode(); }
  void OnPlayerHitCharacter(Ref<Character> hit);
  void OnMyAttackHitCharacter(Ref<Character> hit);
  void OnCharacterDead();

  Ref<Character> _character;
  Ref<SceneObject> _exploreWarning;  // a ball as large as the blast
  Ref<SceneObject> _rootMiniBoss;
  Ref<SceneObject> _effectExplosion;
  Shared<Parlex::Audio::AudioConfig> _audioExplosion, _audioWarning;
  float _blinkInterval = 0.15f;  // seconds
  float _explosionRadius = 3, _offsetExploreZone = 1;
  float _outlineWidthDefault = 0.01f, _outlineWidthExploding = 0.03f;
  Ref<ZTL_AI> _ai;

  Parlex::StateMachine<State> _stateMachine{*this};
  Shared<ZTL_MinigameEvent_Config> _config;
  Ref<ZTL_MinigameEvent_BotStand> _ownerStand;
  Shared<Parlex::PoolPrefabConfig> _pool;
  Ref<Character_Attack> _playerAttack, _myAttack;
  ZTL_MiniBoss_Behavior _behavior = ZTL_MiniBoss_Behavior::Roam;
  int _currentPhase = 0;
  bool _started = false, _killed = false, _killedByPlayer = false;
  float _lifetimeRemaining = -1, _delayedExplodeRemaining = -1;  // seconds; below 0: not counting

  // For the current state.
  float _timer = 0, _blinkTimer = 0;  // seconds left
  bool _isArmed = false, _isResting = false, _isOutlineWide = false;
  Vec3 _roamTarget{0, 0, 0};
};

// Reports to a mini-boss what its character touches.
class ZTL_MinigameEvent_MiniBoss_TriggerForwarder : public Component, public IContactReceiver {
 public:
  void Init(const Ref<ZTL_MinigameEvent_MiniBoss>& owner) { _owner = owner; }
  void OnTriggerEnter(const Contact& contact) override;

 private:
  Ref<ZTL_MinigameEvent_MiniBoss> _owner;
};

}  // namespace Game
