#pragma once

#include "game/npc/ai_component.h"

namespace Game {

// Lets an NPC strike again and again, when it may. Switched off, it doesn't strike.
class AI_Attack : public AI_Component {
 public:
  void Rest(float seconds) { _elapsedTime = _cooldown - seconds; }
  // Whether it only attacks when its target is within reach. Otherwise it strikes at whatever is
  // around.
  bool AttackOnlyWhenDetected() const { return _attackOnlyWhenDetected; }
  void SetAttackOnlyWhenDetected(bool on) { _attackOnlyWhenDetected = on; }
  const Ref<Transform>& Target() const { return _target; }
  void SetTarget(const Ref<Transform>& target) { _target = target; }

  void Tick() override;  // every frame by its AI
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  float _cooldown = 1.5f;  // seconds
  float _elapsedTime = 0;
  bool _isEnabled = true;  // at first
  bool _attackOnlyWhenDetected = false;
  Ref<Transform> _target;
};

}  // namespace Game
