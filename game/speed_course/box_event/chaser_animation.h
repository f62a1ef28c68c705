#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"

namespace Game {

// The chaser's body language: it hops out, wobbles along, jumps at the player and puffs itself up.
class ZTL_BoxEvent_Chaser_Anim : public Component {
 public:
  void PlayAppear();
  float PlayTransform();  // returns how long it takes
  void PlayMoveLoop();
  void PlayAttack();
  void Stop();

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  Sequence Begin();

  Ref<Transform> _model;
  float _appearJumpHeight = 1, _appearDuration = 0.4f;
  Ease _appearEase = Ease::OutBack;
  float _transformPunchScale = 0.4f, _transformDuration = 0.35f;
  int _transformVibrato = 6;
  float _moveScaleAmount = 0.08f, _moveDuration = 0.35f;
  float _attackJumpHeight = 0.3f, _attackUpDuration = 0.12f, _attackDownDuration = 0.08f;
  float _attackSquashAmount = 0.25f, _attackRecoverDuration = 0.15f;

  Sequence _sequence;
  Vec3 _baseLocalPos{0, 0, 0}, _baseLocalScale{1, 1, 1};
};

}  // namespace Game
