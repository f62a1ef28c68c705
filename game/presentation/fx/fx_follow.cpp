/*
 * Moves effects after a target, either by copying its position or by flying to it. A flight is
 * started by one of the Follow methods, advanced by Tick, and ended by Arrive, which leaves
 * another effect at the place, or by Return alone when the target is gone. One flag marks the end,
 * so a flight finishes once until the next start clears it.
 */
#include "game/presentation/fx/fx_follow.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Fx_Follow, "Game.Fx_Follow", Parlex::MonoBase);
REGISTER_TYPE(Fx_FollowTarget, "Game.Fx_FollowTarget", Parlex::MonoBase);

namespace {
// Keeps a speed of zero or less from stopping the flight or turning it away from the target.
constexpr float kSlowest = 0.01f;
}

void Fx_Follow::LateTick() {
  if (_target) GetTransform().SetPosition(_target->Position());
}

void Fx_FollowTarget::Describe(Fields& fields) {
  fields("_stopDistance", _stopDistance);
  fields("_defaultSpeed", _defaultSpeed);
  fields("_targetOffset", _targetOffset);
  fields("_rotationOffsetEuler", _rotationOffsetEuler);
  fields("_pool", _pool);
  fields("_fxOnStop", _fxOnStop);
}

void Fx_FollowTarget::OnEnable() {
  // An effect from the pool still carries the end mark of its last flight.
  MonoBase::OnEnable();
  _hasEnded = false;
}

void Fx_FollowTarget::Init(const Vec3& position, const Quat& rotation) {
  GetTransform().SetPositionAndRotation(position, rotation * EulerDegrees(_rotationOffsetEuler));
}

void Fx_FollowTarget::Follow(const Ref<Transform>& target, float duration) {
  Follow(target, _targetOffset, duration);
}

void Fx_FollowTarget::Follow(const Ref<Transform>& target, const Vec3& targetOffset,
                             float duration) {
  if (duration <= 0) return FollowWithSpeed(target, targetOffset, _defaultSpeed);
  _hasEnded = false;
  _target = target;
  // The offset is kept, so a later call without one uses this value and not the authored one.
  _targetOffset = targetOffset;
  // The end mark is already cleared, so the next Tick finds no target and sends the effect back.
  if (!_target) return;
  _followMode = FollowMode::Duration;
  _followDuration = duration;
  _followElapsed = 0;
}

void Fx_FollowTarget::FollowWithSpeed(const Ref<Transform>& target, float speed) {
  FollowWithSpeed(target, _targetOffset, speed);
}

void Fx_FollowTarget::FollowWithSpeed(const Ref<Transform>& target, const Vec3& targetOffset,
                                      float speed) {
  _hasEnded = false;
  _target = target;
  _targetOffset = targetOffset;
  _followMode = FollowMode::Speed;
  _moveSpeed = std::max(kSlowest, speed);
}

void Fx_FollowTarget::Tick() {
  if (_hasEnded) return;
  if (!_target) return Return();
  Transform& place = GetTransform();
  Vec3 point = TargetPoint(), way = point - place.Position();
  float distance = glm::length(way);
  if (_followMode == FollowMode::Duration) {
    _followElapsed += Clock::Delta();
    float remaining = _followDuration - _followElapsed;
    if (remaining <= 0) {
      place.SetPosition(point);
      TurnAlong(way);
      return Arrive();
    }
    // Recomputed in each Tick to make up for a moving target: with 6 units to go and 1.5 seconds
    // left it flies at 4 a second.
    _moveSpeed = distance / remaining;
  }
  // This holds for timed flights too, which can therefore end slightly early and up to the stop
  // distance away from the point.
  if (distance <= _stopDistance) return Arrive();
  place.SetPosition(MoveTowards(place.Position(), point, _moveSpeed * Clock::Delta()));
  TurnAlong(way);
}

void Fx_FollowTarget::TurnAlong(const Vec3& way) {
  // A way of 0.01 or shorter gives no reliable direction, and one of length zero can't be
  // normalised.
  if (glm::dot(way, way) <= 0.0001f) return;
  GetTransform().SetRotation(LookRotation(glm::normalize(way)) *
                             EulerDegrees(_rotationOffsetEuler));
}

void Fx_FollowTarget::Arrive() {
  if (Ref<Parlex::PoolPrefabItem> effect = Parlex::PoolPrefabGlobal::Get(_fxOnStop))
    effect->GetTransform().SetPosition(GetTransform().Position());
  Return();
}

void Fx_FollowTarget::Return() {
  // Set even if there is no pool to take the object, which would otherwise arrive again in the
  // next Tick.
  _hasEnded = true;
  Parlex::PoolPrefabGlobal::Release(_pool, &Owner());
}

}  // namespace Game
