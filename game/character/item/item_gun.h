#pragma once

#include "base/core/pool/pool_prefab.h"
#include "engine/physics/contact.h"
#include "game/character/item/item.h"

namespace Game {

// Shoots when its item is used.
class Item_Gun : public MonoCached {
 public:
  void Shoot(Ref<Character> owner, Ref<Character> target);  // the target may be none

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  Ref<Item> _item;
  Shared<Parlex::PoolPrefabConfig> _poolProjectile;
};

// One shot. The player's shots fly at their target, others straight ahead.
class Item_Gun_Projectile : public Parlex::MonoBase, public IContactReceiver {
 public:
  Shared<Parlex::PoolPrefabConfig> Pool() const;

  // A value of 0 keeps the authored one. A range replaces the lifetime.
  void Init(const Ref<Character>& owner, const Ref<Transform>& target, float speed = 0,
            float lifetime = 0, float range = 0);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnCollisionEnter(const Contact& contact) override;
  void OnTriggerEnter(const Contact& contact) override;  // as a trigger it pushes nobody

 protected:
  void FixedTick() override;

 private:
  void SetFlying(bool flying);
  void End();

  Ref<Collider> _collider;
  float _speed = 50, _lifetime = 4, _range = 0;
  Ref<Parlex::PoolPrefabItem> _poolScript;
  Shared<Parlex::PoolPrefabConfig> _pool;  // used without `_poolScript`
  Shared<Parlex::PoolPrefabConfig> _hitPool;

  Ref<Character> _owner;
  Vec3 _dir{0, 0, 1};
  float _lifeElapsed = 0, _traveled = 0;
  bool _isActive = false;
};

}  // namespace Game
