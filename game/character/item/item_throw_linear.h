#pragma once

#include "base/core/pool/pool_prefab.h"
#include "engine/physics/contact.h"
#include "engine/scene/layers.h"

namespace Game {

class Character;

// A thrown item that flies straight on, hits the first character in its way and goes back to its
// pool. Its collider is a trigger; other triggers don't stop it.
class Item_Throw_Linear : public Parlex::MonoBase, public IContactReceiver {
 public:
  // The pool from which a throwing hand takes it; none: the held item itself is copied.
  Shared<Parlex::PoolPrefabConfig> Pool() const;

  // Throws it from where it is. The player throws straight ahead, NPCs at their target. With a
  // distance of 0 it flies as far as authored.
  void Init(const Ref<Character>& owner, const Ref<Transform>& target, float distance);

  void Describe(Fields& fields) override;
  void OnDisable() override;
  void OnTriggerEnter(const Contact& contact) override;

 protected:
  void Tick() override;
  void FixedTick() override;

 private:
  Vec3 Aim(const Ref<Transform>& target) const;
  bool IsOwners(const Ref<Collider>& collider) const;
  Ref<Collider> FirstInTheWay(const Vec3& next) const;
  void HandleHitCollider(const Ref<Collider>& collider);
  void ReturnToPoolOrDestroy();

  Ref<Collider> _collider;
  float _speed = 12, _maxDistance = 12;
  float _collisionRadius = 0.15f;
  LayerMask _hitLayerMask = LayerMask::Everything();
  Ref<Parlex::PoolPrefabItem> _poolScript;
  Shared<Parlex::PoolPrefabConfig> _pool;  // used without `_poolScript`
  Vec3 _rotationOnThrow{0, 0, 0};          // degrees, added to its direction of flight
  Ref<SceneObject> _fx;                    // shown while it flies
  bool _rotateOverEnabled = false;         // turns to its flying pose at the start
  Vec3 _rotateOverEuler{90, 0, 0};
  float _rotateOverDuration = 0.3f;
  bool _spinEnabled = false;
  Vec3 _spinAxis{0, 1, 0};
  float _spinSpeed = 360;          // degrees a second
  bool _overlapCollision = false;  // looks ahead by itself instead of waiting for a touch
  int _overlapBufferSize = 8;
  bool _unstoppable = false;  // flies on through those it hits

  bool _isThrowAllowed = false;
  Ref<Character> _owner;
  Vec3 _dir{0, 0, 1};
  float _traveled = 0;
  float _rotateElapsed = 0, _spinAngle = 0;
  Quat _baseRotation{1, 0, 0, 0};
};

}  // namespace Game
