/*
 * Pushes, stops and slows 2D bodies, and copies the settings of one collider to another. Both
 * pushes take the direction from a point to the body, tilt it upwards and scale it to length one
 * again before the force is applied. CloneFrom rejects missing or differing colliders first, then
 * copies the common settings, and then tries the known shapes in turn.
 */
#include "base/ui/extensions/extensions_physics.h"

#include <typeinfo>

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/render/mesh.h"

namespace ExtensionsRigidbody2D {

void AddExplosionForce(RigidBody2D& body, float explosionForce, const Vec2& explosionPosition,
                       float explosionRadius, float upwardsModifier, ForceMode mode) {
  Vec2 away = body.Position() - explosionPosition;
  float distance = glm::length(away);
  if (distance > explosionRadius) return;
  // Almost on the spot there is no usable direction, and dividing by the distance could mean
  // dividing by zero, so the push goes straight up.
  Vec2 direction = distance > 0.01f ? away / distance : Vec2(0, 1);
  direction.y += upwardsModifier;
  // A force of 100 with radius 10 at distance 4 leaves 60. With a radius of 0 only a body exactly
  // on the spot gets here, and it takes the full force instead of 0 / 0.
  float nearness = explosionRadius > 0 ? 1 - Clamp01(distance / explosionRadius) : 1;
  body.AddForce(Normalized(direction) * (explosionForce * nearness), mode);
}

void ApplyKnockbackForce(RigidBody2D& body, const Vec2& fromPosition, float force,
                         float upwardModifier, ForceMode mode) {
  Vec2 away = body.Position() - fromPosition;
  // The limit is on the squared length, so bodies closer than 0.1 are pushed straight up.
  Vec2 direction = SquaredLength(away) < 0.01f ? Vec2(0, 1) : Normalized(away);
  direction.y += upwardModifier;
  // Without this second normalizing the tilt would add strength: (1, 0) with a modifier of 1
  // becomes (1, 1), which is 1.41 long.
  body.AddForce(Normalized(direction) * force, mode);
}

void StopMotion(RigidBody2D& body) {
  body.SetVelocity({0, 0});
  body.SetAngularVelocity(0);
}

void LimitMaxSpeed(RigidBody2D& body, float maxSpeed) {
  body.SetVelocity(ClampLength(body.Velocity(), maxSpeed));
}

}  // namespace ExtensionsRigidbody2D

namespace ExtensionsCollider {
namespace {

std::string KindOf(const Collider& collider) {
  const TypeInfo* type = TypeRegistry::Of(collider);
  return type ? std::string(type->ShortName()) : "Collider";
}

// Copies the shape when both are of this kind.
template <class T, class Copy>
bool CopyShape(Collider& target, const Collider& source, Copy copy) {
  // The casts return null for another kind, and then nothing is written. The result tells the
  // caller whether to try the next shape.
  auto* to = dynamic_cast<T*>(&target);
  auto* from = dynamic_cast<const T*>(&source);
  if (!to || !from) return false;
  copy(*to, *from);
  return true;
}

}  // namespace

void CloneFrom(const Ref<Collider>& target, const Ref<Collider>& source) {
  if (!target || !source) {
    Log::Warning("Source hoặc Target Collider là null. (One of the colliders is missing.)");
    return;
  }
  Collider& to = *target;
  const Collider& from = *source;
  // Compares the actual classes of the objects, so a derived collider doesn't match its base. The
  // check comes before the first write and leaves the target unchanged on a mismatch.
  if (typeid(to) != typeid(from)) {
    Log::Warning("Không thể clone từ " + KindOf(from) + " sang " + KindOf(to) +
                     ". (A collider can't be copied to one of another kind.)",
                 &to);
    return;
  }
  // These two are common to all colliders and are copied even if the shape turns out to be
  // unsupported below.
  to.SetTrigger(from.IsTrigger());
  to.SetMaterial(from.Material());

  // The chain ends at the first kind that fits, so at most one shape is copied.
  bool copied =
      CopyShape<BoxCollider>(to, from,
                             [](BoxCollider& box, const BoxCollider& other) {
                               box.SetCenter(other.Center());
                               box.SetSize(other.Size());
                             }) ||
      CopyShape<SphereCollider>(to, from,
                                [](SphereCollider& sphere, const SphereCollider& other) {
                                  sphere.SetCenter(other.Center());
                                  sphere.SetRadius(other.Radius());
                                }) ||
      CopyShape<CapsuleCollider>(to, from,
                                 [](CapsuleCollider& capsule, const CapsuleCollider& other) {
                                   capsule.SetCenter(other.Center());
                                   capsule.SetRadius(other.Radius());
                                   capsule.SetHeight(other.Height());
                                   capsule.SetDirection(other.Direction());
                                 }) ||
      CopyShape<MeshCollider>(to, from, [](MeshCollider& mesh, const MeshCollider& other) {
        mesh.SetMesh(other.GetMesh());
        mesh.SetConvex(other.IsConvex());
      });
  if (!copied)
    Log::Warning("Chưa hỗ trợ clone cho collider kiểu " + KindOf(from) +
                     " (The shape of this kind of collider can't be copied.)",
                 &to);
}

}  // namespace ExtensionsCollider
