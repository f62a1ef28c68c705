/*
 * Flies a thrown item in a straight line until it hits something or has gone its distance. Init()
 * aims it and starts the flight, FixedTick() moves it, and Tick() only turns the model, which
 * never changes its course. Hits come from a sphere check ahead or from trigger contacts, and both
 * end up in HandleHitCollider(). `_isThrowAllowed` is true only during the flight and holds back
 * all of these steps outside it.
 */
#include "game/character/item/item_throw_linear.h"

#include "base/core/optimize/script_lookup.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/physics/physics.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character.h"

namespace Game {

REGISTER_TYPE(Item_Throw_Linear, "Game.Item_Throw_Linear", Component);

using Parlex::OptScriptLookup;

void Item_Throw_Linear::Describe(Fields& fields) {
  fields("_collider", _collider);
  fields("_speed", _speed);
  fields("_maxDistance", _maxDistance);
  fields("_collisionRadius", _collisionRadius);
  fields("_hitLayerMask", _hitLayerMask);
  fields("_poolScript", _poolScript);
  fields("_pool", _pool);
  fields("_rotationOnThrow", _rotationOnThrow);
  fields("_fx", _fx);
  fields("_rotateOverEnabled", _rotateOverEnabled);
  fields("_rotateOverEuler", _rotateOverEuler);
  fields("_rotateOverDuration", _rotateOverDuration);
  fields("_spinEnabled", _spinEnabled);
  fields("_spinAxis", _spinAxis);
  fields("_spinSpeed", _spinSpeed);
  fields("_overlapCollision", _overlapCollision);
  fields("_overlapBufferSize", _overlapBufferSize);
  fields("_unstoppable", _unstoppable);
}

Shared<Parlex::PoolPrefabConfig> Item_Throw_Linear::Pool() const {
  return _poolScript ? _poolScript->Config() : _pool;
}

Vec3 Item_Throw_Linear::Aim(const Ref<Transform>& target) const {
  const Transform& place = GetTransform();
  // The player's throws ignore the target and go where the player faces. Without an owner or
  // target the item's own facing counts.
  if (!target || (_owner && _owner->IsPlayer()))
    return _owner ? _owner->GetTransform().Forward() : place.Forward();
  // Aims above the target's origin by kUp. Closer than 0.01 units there is no usable direction, so
  // the item's own facing is taken.
  Vec3 way = target->Position() + kUp - place.Position();
  return SquaredLength(way) > 1e-4f ? Normalized(way) : place.Forward();
}

void Item_Throw_Linear::Init(const Ref<Character>& owner, const Ref<Transform>& target,
                             float distance) {
  // Must be set before Aim(), which reads it.
  _owner = owner;
  if (distance > 0) _maxDistance = distance;
  _traveled = _rotateElapsed = _spinAngle = 0;
  _dir = Aim(target);
  // The extra rotation is applied within the aimed one, so the model keeps the same tilt towards
  // its course in whatever direction it flies.
  _baseRotation = LookRotation(_dir) * EulerDegrees(_rotationOnThrow);
  GetTransform().SetRotation(_baseRotation);
  // Turns on again what the end of the last flight turned off, since the object may come from a
  // pool.
  if (_collider) _collider->SetEnabled(true);
  if (_fx) _fx->SetActive(true);
  if (_poolScript) _poolScript->SetEnabled(true);
  _isThrowAllowed = true;
}

// ---- In the air

void Item_Throw_Linear::Tick() {
  if (!_isThrowAllowed) return;
  // Built anew from the base each frame, so the turn and the spin add up without drifting.
  Quat rotation = _baseRotation;
  if (_rotateOverEnabled) {
    _rotateElapsed += Clock::Delta();
    // With a duration of 2, half a second gives a share of 0.25, and after 2 seconds the turn
    // stays complete. A duration of 0 means no turn.
    float share = _rotateOverDuration > 0 ? Clamp01(_rotateElapsed / _rotateOverDuration) : 0;
    rotation = Slerp(rotation, rotation * EulerDegrees(_rotateOverEuler), share);
  }
  if (_spinEnabled) {
    // Kept below 360: 350 plus 20 becomes 10.
    _spinAngle = Repeat(_spinAngle + _spinSpeed * Clock::Delta(), 360);
    Vec3 axis = Normalized(_spinAxis);
    // A zero axis gives no direction to spin around.
    if (axis != Vec3(0)) rotation = rotation * AngleAxis(_spinAngle, axis);
  }
  if (_rotateOverEnabled || _spinEnabled) GetTransform().SetRotation(rotation);
}

void Item_Throw_Linear::FixedTick() {
  if (!_isThrowAllowed) return;
  const float step = _speed * Clock::StepLength();
  const Vec3 next = GetTransform().Position() + _dir * step;
  // Looks at the next place before moving there. On a hit the step isn't taken.
  if (Ref<Collider> hit = _overlapCollision ? FirstInTheWay(next) : nullptr)
    return HandleHitCollider(hit);
  GetTransform().SetPosition(next);
  _traveled += step;
  if (_traveled >= _maxDistance) ReturnToPoolOrDestroy();
}

bool Item_Throw_Linear::IsOwners(const Ref<Collider>& collider) const {
  // Compares characters rather than colliders, so each collider that leads to the owner counts as
  // the owner's.
  return _owner && OptScriptLookup::TryFindFirst<Character>(collider) == _owner;
}

Ref<Collider> Item_Throw_Linear::FirstInTheWay(const Vec3& next) const {
  // At least one place, even if the authored size is 0 or less. The size also limits how many
  // colliders are considered.
  std::vector<Ref<Collider>> buffer(static_cast<size_t>(std::max(_overlapBufferSize, 1)));
  const Vec3 place = GetTransform().Position();
  Ref<Collider> nearest;
  float least = Physics::kEndless;
  for (const Ref<Collider>& collider :
       Physics::OverlapSphere(next, _collisionRadius, buffer, _hitLayerMask)) {
    // Measured from the current place, not the next, so the first one on the way wins. Squared
    // lengths are enough to compare; on a tie the earlier one stays.
    float distance = SquaredLength(collider->GetTransform().Position() - place);
    if (IsOwners(collider) || distance >= least) continue;
    nearest = collider;
    least = distance;
  }
  return nearest;
}

// ---- Its end

void Item_Throw_Linear::OnTriggerEnter(const Contact& contact) {
  // Contacts count only with an owner, and other triggers don't stop the item.
  if (_isThrowAllowed && _owner && !contact.other->IsTrigger()) HandleHitCollider(contact.other);
}

void Item_Throw_Linear::HandleHitCollider(const Ref<Collider>& collider) {
  // The sphere check has already left out the owner, but trigger contacts haven't.
  if (IsOwners(collider)) return;
  if (_owner && _owner->Attack())
    _owner->Attack()->OnHit(OptScriptLookup::TryFindFirst<Character>(collider));
  if (!_unstoppable) ReturnToPoolOrDestroy();
}

void Item_Throw_Linear::ReturnToPoolOrDestroy() {
  // Comes first, so that further contacts in the same step can't hit again.
  _isThrowAllowed = false;
  if (_collider) _collider->SetEnabled(false);
  if (Shared<Parlex::PoolPrefabConfig> pool = Pool())
    Parlex::PoolPrefabGlobal::Release(pool, &Owner());
  else
    Destroy(Ref<SceneObject>(&Owner()));
}

void Item_Throw_Linear::OnDisable() {
  MonoBase::OnDisable();
  // Being disabled from elsewhere ends the flight too. Enabling alone doesn't resume it; that
  // takes a new Init().
  _isThrowAllowed = false;
  if (_fx) _fx->SetActive(false);
}

}  // namespace Game
