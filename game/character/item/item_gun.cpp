/*
 * Fires shots from a pool and flies them straight until they hit something or run out. Item_Gun
 * waits for its item's OnAttack, takes a shot, places it at the gun and calls Init(), which fixes
 * the direction. From then on the shot moves itself in FixedTick(). Contacts and the end of the
 * range or lifetime all lead to End(), which gives it back to the pool or destroys it.
 */
#include "game/character/item/item_gun.h"

#include "base/core/optimize/script_lookup.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character.h"

namespace Game {

REGISTER_TYPE(Item_Gun, "Game.Item_Gun", MonoCached);
REGISTER_TYPE(Item_Gun_Projectile, "Game.Item_Gun_Projectile", Component);

using Parlex::PoolPrefabGlobal;

void Item_Gun::Describe(Fields& fields) {
  fields("_item", _item);
  fields("_poolProjectile", _poolProjectile);
}

void Item_Gun::OnCreate() {
  // An item set in the fields wins over the one on the same object.
  if (!_item) _item = Get<Item>();
  if (_item) _item->OnAttack.Add(this, &Item_Gun::Shoot);
}

void Item_Gun::Shoot(Ref<Character> owner, Ref<Character> target) {
  auto shot = _poolProjectile ? PoolPrefabGlobal::Get<Item_Gun_Projectile>(_poolProjectile)
                              : Ref<Item_Gun_Projectile>();
  if (!shot) return;
  // Must come before Init(), which measures the way to the target from the shot's own position.
  shot->GetTransform().SetPositionAndRotation(GetTransform().Position(), GetTransform().Rotation());
  Shared<Item_Info_Weapon> weapon =
      _item && _item->Config() ? _item->Config()->WeaponInfo() : nullptr;
  // Only the player's shots get a target. Those of others fly where their owner faces.
  bool isAimed = owner && owner->IsPlayer() && target;
  // The zeros keep the shot's speed and lifetime, and so does a range of 0 when no weapon is
  // known.
  shot->Init(owner, isAimed ? &target->GetTransform() : nullptr, 0, 0, weapon ? weapon->Range : 0);
}

// ---- The shot

void Item_Gun_Projectile::Describe(Fields& fields) {
  fields("_collider", _collider);
  fields("_speed", _speed);
  fields("_lifetime", _lifetime);
  fields("_range", _range);
  fields("_poolScript", _poolScript);
  fields("_pool", _pool);
  fields("_hitPool", _hitPool);
}

Shared<Parlex::PoolPrefabConfig> Item_Gun_Projectile::Pool() const {
  return _poolScript ? _poolScript->Config() : _pool;
}

void Item_Gun_Projectile::OnEnable() {
  MonoBase::OnEnable();
  SetFlying(true);
}
void Item_Gun_Projectile::OnDisable() {
  MonoBase::OnDisable();
  SetFlying(false);
}

// Keeps the flag, the clock and the collider in step, so a shot that has ended can't touch
// anything until it flies again.
void Item_Gun_Projectile::SetFlying(bool flying) {
  _isActive = flying;
  _lifeElapsed = 0;
  if (_collider) _collider->SetEnabled(flying);
}

void Item_Gun_Projectile::Init(const Ref<Character>& owner, const Ref<Transform>& target,
                               float speed, float lifetime, float range) {
  _owner = owner;
  if (speed > 0) _speed = speed;
  if (lifetime > 0) _lifetime = lifetime;
  if (range > 0) _range = range;
  const Transform& place = GetTransform();
  _dir = owner ? owner->GetTransform().Forward() : place.Forward();
  if (owner && owner->IsPlayer() && target) {
    Vec3 way = target->Position() + Character::kChest - place.Position();
    // Within 0.01 units of the target (0.01 squared is 0.0001) the way is too short to give a
    // direction.
    _dir = SquaredLength(way) > 0.0001f ? Normalized(way) : place.Forward();
  }
  _traveled = 0;
  SetFlying(true);
}

void Item_Gun_Projectile::FixedTick() {
  if (!_isActive) return;
  const float step = _speed * Clock::StepLength();
  GetTransform().SetPosition(GetTransform().Position() + _dir * step);
  _traveled += step;
  // The clock runs only without a range. At a speed of 50, a range of 5 ends the shot after about
  // 0.1 seconds, while a lifetime of 4 without a range lets it go about 200 units.
  if (_range <= 0) _lifeElapsed += Clock::StepLength();
  if (_range > 0 ? _traveled >= _range : _lifeElapsed >= _lifetime) End();
}

void Item_Gun_Projectile::OnTriggerEnter(const Contact& contact) {
  // Other triggers, such as zones, don't stop a shot; solid colliders count as a collision.
  if (!contact.other->IsTrigger()) OnCollisionEnter(contact);
}

void Item_Gun_Projectile::OnCollisionEnter(const Contact& contact) {
  // After End() the flag is off, so a second contact in the same step does nothing. The owner's
  // collider is passed over, since the shot may start inside it.
  if (!_isActive || !_collider || (_owner && contact.other == _owner->Collider())) return;
  Ref<Character> hit = Parlex::OptScriptLookup::TryFindFirst<Character>(contact.other);
  // The owner's attack handles the hit. A wall has no character, but still gets the spark and ends
  // the shot.
  if (hit && _owner && _owner->Attack()) _owner->Attack()->OnHit(hit);
  if (Ref<Parlex::PoolPrefabItem> spark = _hitPool ? PoolPrefabGlobal::Get(_hitPool) : nullptr)
    spark->GetTransform().SetPositionAndRotation(contact.point, LookRotation(contact.normal));
  End();
}

void Item_Gun_Projectile::End() {
  SetFlying(false);
  if (Shared<Parlex::PoolPrefabConfig> pool = Pool())
    PoolPrefabGlobal::Release(pool, &Owner());
  else
    Destroy(Ref<SceneObject>(&Owner()));
}

}  // namespace Game
