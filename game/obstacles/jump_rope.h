#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/text/text.h"
#include "engine/tween/tween_handle.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// A turning rope. The pads beside it change its speed.
class Obs_JumpRope : public MonoCached {
 public:
  void SetSpeedNormal() { SetSpeed(_speedDefault); }
  void SetSpeedIncrease() { SetSpeed(std::min(_speedCurrent + 1, 10.0f)); }
  void SetSpeedReduce() { SetSpeed(std::max(_speedCurrent - 1, 1.0f)); }

  void Describe(Fields& fields) override;
  void OnStart() override { SetSpeedNormal(); }
  void OnUpdate() override;

 private:
  void SetSpeed(float speed);

  Ref<Transform> _rope;
  Ref<::Text> _speedTxt;
  float _speedDefault = 1, _speedCurrent = 1;
};

// Whoever steps on the pad changes the rope's speed by one.
class Obs_JumpRope_ButtonSpeed : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  enum class SpeedMode { Increase = 0, Decrease = 1 };

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnTriggerEnterFunc(Ref<Character>) override;
  void OnTriggerExitFunc(Ref<Character>) override { MoveCap(_originalY); }

 private:
  void MoveCap(float height);

  Ref<Obs_JumpRope> _jumpRope;  // the one above it when none is authored
  SpeedMode _mode = SpeedMode::Increase;
  Ref<Transform> _buttonTrans;
  float _moveDownDepth = 0.01f, _moveDuration = 0.15f;
  float _originalY = 0;
  TweenHandle _move;
};
ENUM_NAMES_IN_CLASS(Obs_JumpRope_ButtonSpeed::SpeedMode, Increase, Decrease)

// Knocks over whoever touches it, towards its own right.
class Obs_CollisionPushOut : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  bool Strikes() const override { return true; }
  void OnCollisionEnterFunc(Ref<Character> character) override;
};

}  // namespace Game
