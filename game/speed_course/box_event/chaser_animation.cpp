/*
 * Moves and scales the chaser's model with tweens, one sequence at a time. Each Play method goes
 * through Begin, which kills the running sequence and puts the model back into its base pose, so a
 * new movement never builds on a half-finished one. The base pose is read once in OnCreate, which
 * must therefore run before anything is played.
 */
#include "game/speed_course/box_event/chaser_animation.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(ZTL_BoxEvent_Chaser_Anim, "Game.ZTL_BoxEvent_Chaser_Anim", Component);

void ZTL_BoxEvent_Chaser_Anim::Describe(Fields& fields) {
  fields("_model", _model);
  fields("_appearJumpHeight", _appearJumpHeight);
  fields("_appearDuration", _appearDuration);
  fields("_appearEase", _appearEase);
  fields("_transformPunchScale", _transformPunchScale);
  fields("_transformDuration", _transformDuration);
  fields("_transformVibrato", _transformVibrato);
  fields("_moveScaleAmount", _moveScaleAmount);
  fields("_moveDuration", _moveDuration);
  fields("_attackJumpHeight", _attackJumpHeight);
  fields("_attackUpDuration", _attackUpDuration);
  fields("_attackDownDuration", _attackDownDuration);
  fields("_attackSquashAmount", _attackSquashAmount);
  fields("_attackRecoverDuration", _attackRecoverDuration);
}

void ZTL_BoxEvent_Chaser_Anim::OnCreate() {
  if (!_model) _model = &GetTransform();
  // Read before any tween has touched the model; a later reading could take a squashed pose for
  // the base.
  _baseLocalPos = _model->LocalPosition();
  _baseLocalScale = _model->LocalScale();
}

void ZTL_BoxEvent_Chaser_Anim::Stop() {
  _sequence.Kill();
  // Killing a sequence leaves the model wherever it was, so the pose is restored by hand.
  _model->SetLocalPosition(_baseLocalPos);
  _model->SetLocalScale(_baseLocalScale);
}

Sequence ZTL_BoxEvent_Chaser_Anim::Begin() {
  Stop();
  return _sequence = Sequence::Make(this);
}

void ZTL_BoxEvent_Chaser_Anim::PlayAppear() {
  const Sequence sequence = Begin();
  // Must follow Begin, which has just restored the full scale. From nothing the model grows back
  // to its base.
  _model->SetLocalScale(Vec3(0));
  const float half = _appearDuration * 0.5f, top = _baseLocalPos.y + _appearJumpHeight;
  sequence.Append(Tween::LocalMoveY(_model, top, half).SetEase(Ease::OutQuad));
  // With the default 0.4 seconds the rise takes 0.2 and the growth 0.24, so the model is still
  // growing when it reaches the top.
  sequence.Join(Tween::Scale(_model, _baseLocalScale, _appearDuration * 0.6f).SetEase(_appearEase));
  sequence.Append(Tween::LocalMoveY(_model, _baseLocalPos.y, half).SetEase(Ease::InQuad));
  sequence.Join(Tween::PunchScale(_model, _baseLocalScale * 0.15f, half, 4, 0.6f));
}

float ZTL_BoxEvent_Chaser_Anim::PlayTransform() {
  Begin().Append(Tween::PunchScale(_model, _baseLocalScale * _transformPunchScale,
                                   _transformDuration, _transformVibrato, 0.8f));
  // The chaser counts this time down before it brings the boss, so it has to match the length of
  // the tween.
  return _transformDuration;
}

void ZTL_BoxEvent_Chaser_Anim::PlayMoveLoop() {
  // The amount is added, not multiplied: a base scale of 1 and 0.08 give 1.08 in width and depth
  // and 0.92 in height.
  const Vec3 wide = _baseLocalScale + Vec3(1, -1, 1) * _moveScaleAmount;
  const Sequence sequence = Begin();
  sequence.Append(Tween::Scale(_model, wide, _moveDuration).SetEase(Ease::InOutSine));
  // Runs back and forth without end, until the next Begin or Stop.
  sequence.SetLoops(-1, TweenLoop::Yoyo);
}

void ZTL_BoxEvent_Chaser_Anim::PlayAttack() {
  // Here the amount is a share of the base: 0.25 makes it a quarter wider and a quarter lower.
  const Vec3 flat = _baseLocalScale * (Vec3(1) + Vec3(1, -1, 1) * _attackSquashAmount);
  const float top = _baseLocalPos.y + _attackJumpHeight;
  const Sequence sequence = Begin();
  sequence.Append(Tween::LocalMoveY(_model, top, _attackUpDuration).SetEase(Ease::OutQuad));
  sequence.Append(
      Tween::LocalMoveY(_model, _baseLocalPos.y, _attackDownDuration).SetEase(Ease::InQuad));
  // Joined to the fall, so the model is flattest as it lands, and then recovers.
  sequence.Join(Tween::Scale(_model, flat, _attackDownDuration).SetEase(Ease::OutQuad));
  sequence.Append(
      Tween::Scale(_model, _baseLocalScale, _attackRecoverDuration).SetEase(Ease::OutBack));
}

}  // namespace Game
