/*
 * Turns a rope whose speed characters change by stepping on pads, and knocks over characters that
 * hit a striking collider. A pad finds its rope when created, passes each entry on as one step of
 * speed, and moves its cap down on entry and up on exit.
 */
#include "game/obstacles/jump_rope.h"

#include "engine/core/clock.h"
#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character.h"

namespace Game {

REGISTER_TYPE(Obs_JumpRope, "Game.Obs_JumpRope", MonoCached);
REGISTER_TYPE(Obs_JumpRope_ButtonSpeed, "Game.Obs_JumpRope_ButtonSpeed", MonoCached);
REGISTER_TYPE(Obs_CollisionPushOut, "Game.Obs_CollisionPushOut", MonoCached);

static constexpr float kTurnPerSpeed = 60;  // degrees a second

void Obs_JumpRope::Describe(Fields& fields) {
  fields("_rope", _rope);
  fields("_speedTxt", _speedTxt);
  fields("_speedDefault", _speedDefault);
}

// Sets speed and label together. The limits of 1 and 10 lie in the callers that step the speed;
// the default is taken as authored.
void Obs_JumpRope::SetSpeed(float speed) {
  _speedCurrent = speed;
  _speedTxt->SetContent(NumberText::WithDecimals(speed, 2));
}

void Obs_JumpRope::OnUpdate() {
  // Speed 1 gives 60 degrees a second, a full turn in 6 seconds. Scaling by the frame time keeps
  // that independent of the frame rate.
  _rope->Rotate({-_speedCurrent * kTurnPerSpeed * Clock::Delta(), 0, 0});
}

void Obs_JumpRope_ButtonSpeed::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_jumpRope", _jumpRope);
  fields("_mode", _mode);
  fields("_buttonTrans", _buttonTrans);
  fields("_moveDownDepth", _moveDownDepth);
  fields("_moveDuration", _moveDuration);
}

void Obs_JumpRope_ButtonSpeed::OnCreate() {
  OptCollisionRegister::OnCreate();
  if (!_jumpRope) _jumpRope = GetInParents<Obs_JumpRope>(true);
  // The resting height must be read before the cap first moves, since both of its targets derive
  // from it.
  _originalY = _buttonTrans->LocalPosition().y;
}

void Obs_JumpRope_ButtonSpeed::OnTriggerEnterFunc(Ref<Character>) {
  if (_mode == SpeedMode::Increase)
    _jumpRope->SetSpeedIncrease();
  else
    _jumpRope->SetSpeedReduce();
  MoveCap(_originalY - _moveDownDepth);
}

void Obs_JumpRope_ButtonSpeed::MoveCap(float height) {
  // Stepping off during the way down would otherwise leave two tweens moving the cap.
  _move.Stop();
  _move = Tween::LocalMoveY(_buttonTrans, height, _moveDuration).SetEase(Ease::Linear);
}

void Obs_CollisionPushOut::OnCollisionEnterFunc(Ref<Character> character) {
  // Characters without an attack component are not affected.
  if (character->Attack()) character->Attack()->OnHitRope(character, GetTransform().Right());
}

}  // namespace Game
