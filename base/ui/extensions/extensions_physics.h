#pragma once

#include "engine/physics/physics_2d.h"

namespace ExtensionsRigidbody2D {

// Pushes a body away: the further it is, the weaker the push, and beyond the radius there is none.
// The modifier tilts the push upwards.
void AddExplosionForce(RigidBody2D& body, float explosionForce, const Vec2& explosionPosition,
                       float explosionRadius, float upwardsModifier = 0,
                       ForceMode mode = ForceMode::Force);
// Pushes with the full force wherever the body is.
void ApplyKnockbackForce(RigidBody2D& body, const Vec2& fromPosition, float force,
                         float upwardModifier = 0, ForceMode mode = ForceMode::Impulse);
void StopMotion(RigidBody2D& body);
void LimitMaxSpeed(RigidBody2D& body, float maxSpeed);

}  // namespace ExtensionsRigidbody2D

namespace ExtensionsCollider {
// Copies shape, material and trigger flag; colliders of different kinds only log a warning.
void CloneFrom(const Ref<Collider>& target, const Ref<Collider>& source);
}  // namespace ExtensionsCollider
