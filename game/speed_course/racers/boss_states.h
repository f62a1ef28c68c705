#pragma once

#include "base/core/state/state_machine.h"

namespace Game {

class ZTL_AI;
class ZTL_Character;

// Waits in the middle of its zone until somebody comes in.
class ZTL_Boss_State_Patrol : public Parlex::IStateMachine {
 public:
  explicit ZTL_Boss_State_Patrol(Ref<ZTL_AI> ai) : _AI(std::move(ai)) {}
  void OnStart() override;
  void OnUpdate() override;

 private:
  static constexpr float AT_CENTER_THRESHOLD = 2.5f;  // metres
  Ref<ZTL_AI> _AI;
};

// Chases whoever is nearest.
class ZTL_Boss_Normal_State_Chasing : public Parlex::IStateMachine {
 public:
  explicit ZTL_Boss_Normal_State_Chasing(Ref<ZTL_AI> ai) : _AI(std::move(ai)) {}
  void Init() override;
  void OnUpdate() override;

 private:
  Ref<ZTL_Character> Nearest() const;
  Ref<ZTL_AI> _AI;
  Ref<ZTL_Character> _self;
};

// Chases the player after a warning, or else keeps to its target until that is gone. It only harms
// characters while it chases.
class ZTL_Boss_VIP_State_Chasing : public Parlex::IStateMachine {
 public:
  explicit ZTL_Boss_VIP_State_Chasing(Ref<ZTL_AI> ai) : _AI(std::move(ai)) {}
  void Init() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnStop() override;

 private:
  static constexpr int CHASE_PLAYER_DELAY = 5;     // seconds
  static constexpr double kBannerSlidesIn = 0.25;  // before the countdown
  static constexpr float kRunsThrough = 0.5f;      // seconds; shorter visits bring no warning
  bool IsEligible(const Ref<ZTL_Character>& racer) const;
  Ref<ZTL_Character> PlayerInside() const;
  Ref<ZTL_Character> PickTarget() const;
  void TeleportBackToPatrol();
  void Warn(const Ref<ZTL_Character>& player);
  void TakeWarningBack();  // the warning comes again later

  Ref<ZTL_AI> _AI;
  Ref<ZTL_Character> _self;
  bool _isWarning = false;
  float _playersStay = 0;  // seconds in the zone
  double _chasePlayerAtTime = 0;
};

}  // namespace Game
