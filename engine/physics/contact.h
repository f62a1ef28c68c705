#pragma once

#include "engine/physics/collider.h"

// Two colliders that have begun or ceased to touch, seen from one of them.
struct Contact {
  Ref<Collider> own;  // a character's body, or one of the detectors below it
  Ref<Collider> other;
  Vec3 point{0, 0, 0};   // where they touched first
  Vec3 normal{0, 0, 0};  // out of the other one's surface
  float impulse = 0;     // its length; 0 for triggers and exits
};

// Implemented by components that react to what touches the colliders on their own object and, on
// the object of a RigidBody or Motor, the colliders that it carries. Disabled components are
// called, too. A touch counts as a trigger when one of the two is a trigger. The calls come after
// the physics step, exits before enters. A collider that is disabled or destroyed raises no exit; a
// hidden body keeps its touches until it is back.
class IContactReceiver {
 public:
  virtual ~IContactReceiver() = default;
  virtual void OnCollisionEnter(const Contact&) {}
  virtual void OnCollisionExit(const Contact&) {}
  virtual void OnTriggerEnter(const Contact&) {}
  virtual void OnTriggerExit(const Contact&) {}
};

// Implemented by components that react when particles hit a collider of their object.
class IParticleReceiver {
 public:
  virtual ~IParticleReceiver() = default;
  virtual void OnParticleCollision(const Ref<SceneObject>& particles) = 0;
};
