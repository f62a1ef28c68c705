#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/state/state_machine.h"
#include "engine/physics/contact.h"
#include "game/speed_course/box_event/pursuer.h"

namespace Game {

class ZTL_BoxEvent_Boss;
class ZTL_BoxEvent_Chaser_Anim;

enum class ZTL_Chaser_State { Appear = 0, Idle = 5, Follow = 10, TransformToBoss = 20 };

// Jumps out of a box and pushes the player over for some seconds; then it turns into a boss.
class ZTL_BoxEvent_Chaser : public ZTL_BoxEvent_Pursuer {
 public:
  void Init(const Vec3& place, float duration, const Shared<ZTL_BoxEvent_Config>& config,
            const Ref<ZTL_BoxEvent_Manager>& manager);
  void ForceEnd();  // without a boss
  void TryAttack(const Ref<Collider>& other);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void CompleteTransformation();

  Ref<ZTL_BoxEvent_Chaser_Anim> _anim;
  float _offsetFollow = 1;  // metres that it keeps away
  Ref<ZTL_BoxEvent_Boss> _bossPrefab;
  Ref<SceneObject> _effectTransform;
  Shared<Parlex::Audio::AudioConfig> _soundSpawnBoss, _soundAttackPlayer;

  Parlex::StateMachine<ZTL_Chaser_State> _stateMachine{*this};
  float _duration = 0, _timeLeft = 0;
  bool _isRunning = false;
  bool _reviveEventReleased = false;
  Vec3 _lastGround{0, 0, 0};  // where the boss appears, so never over a gap
};

// Around the chaser: players who come in are pushed over.
class ZTL_BoxEvent_Chaser_AttackZone : public Component, public IContactReceiver {
 public:
  void Describe(Fields& fields) override { fields("_owner", _owner); }
  void OnCreate() override;
  void OnTriggerEnter(const Contact& contact) override;

 private:
  Ref<ZTL_BoxEvent_Chaser> _owner;
};

}  // namespace Game
