#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/state/state_machine.h"
#include "engine/physics/contact.h"
#include "game/speed_course/box_event/pursuer.h"

namespace Game {

enum class ZTL_BoxEvent_Boss_State { Idle = 0, Chasing = 10 };

// What the chaser turns into. Its touch is deadly; a player who escapes it for long enough is paid
// in cups.
class ZTL_BoxEvent_Boss : public ZTL_BoxEvent_Pursuer, public IContactReceiver {
 public:
  void Init(const Vec3& place, const Shared<ZTL_BoxEvent_Config>& config,
            const Ref<ZTL_BoxEvent_Manager>& manager);
  void ForceEnd();  // without a reward

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;
  void OnTriggerEnter(const Contact& contact) override;

 private:
  void BeginChase();
  void Chase();
  void ShowTimeLeft();
  void Cleanup();

  Ref<SceneObject> _visualRoot;
  Ref<Collider> _killTrigger;
  Ref<SceneObject> _effectDespawn;
  Shared<Parlex::Audio::AudioConfig> _audioAppear;

  Parlex::StateMachine<ZTL_BoxEvent_Boss_State> _stateMachine{*this};
  float _duration = 0, _timeLeft = 0;
  bool _isRunning = false;
};

}  // namespace Game
