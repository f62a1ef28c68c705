#pragma once

#include "engine/physics/collider.h"

// Two colliders that have begun or ceased to touch, seen from one of them.
struct Contact {
  Ref<Collider> own;  // a character's body is told from the detectors below it by this one
  Ref<Collider> other;
  Vec3 point{0, 0, 0};   // where they touched first
  Vec3 normal{0, 0, 0};  // out of the other one's surface
  float impulse = 0;     // its length; 0 for triggers and exits
};

// A component hears what touches the colliders on its own object, and on a RigidBody's or Motor's
// object also what touches the colliders that it carries; a disabled component hears it, too. A
// touch is a trigger's as soon as one of the two is a trigger. The calls come after the physics
// step, exits before enters. A collider that is disabled or destroyed raises no exit; a hidden body
// keeps its touches until it is back.
class IContactReceiver {
 public:
  virtual ~IContactReceiver() = default;
  virtual void OnCollisionEnter(const Contact&) {}
  virtual void OnCollisionExit(const Contact&) {}
  virtual void OnTriggerEnter(const Contact&) {}
  virtual void OnTriggerExit(const Contact&) {}
};

// Hears the particles that hit a collider of its object.
class IParticleReceiver {
 public:
  virtual ~IParticleReceiver() = default;
  virtual void OnParticleCollision(const Ref<SceneObject>& particles) = 0;
};
