#pragma once

#include <optional>

#include "engine/physics/rigid_body.h"
#include "engine/scene/layers.h"

class RigidBody2D;

// A flat collider: it lies across the z axis, at its object's depth.
class Collider2D : public Component {
 public:
  bool IsTrigger() const { return _isTrigger; }
  void SetTrigger(bool isTrigger) { _isTrigger = isTrigger; }

  virtual bool Contains(const Vec2& point) const = 0;
  virtual Rect WorldBounds() const = 0;
  Ref<RigidBody2D> Body() const;  // on its object or above it

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  bool _isTrigger = false;
};

class BoxCollider2D : public Collider2D {
 public:
  void SetOffset(const Vec2& offset) { _offset = offset; }
  const Vec2& Size() const { return _size; }
  void SetSize(const Vec2& size) { _size = size; }

  bool Contains(const Vec2& point) const override;
  Rect WorldBounds() const override;
  void Corners(Vec2 (&corners)[4]) const;  // in the world, in turning order
  void Describe(Fields& fields) override;

 private:
  Vec2 _offset{0, 0};
  Vec2 _size{1, 1};
};

class CircleCollider2D : public Collider2D {
 public:
  void SetOffset(const Vec2& offset) { _offset = offset; }
  void SetRadius(float radius) { _radius = radius; }

  bool Contains(const Vec2& point) const override;
  Rect WorldBounds() const override;
  Vec2 WorldCenter() const;
  float WorldRadius() const;
  void Describe(Fields& fields) override;

 private:
  Vec2 _offset{0, 0};
  float _radius = 0.5f;
};

// Moves its object in the plane. Nothing pulls or stops it.
class RigidBody2D : public Component {
 public:
  void SetMass(float mass);
  Vec2 Position() const;
  void SetPosition(const Vec2& position);
  const Vec2& Velocity() const { return _velocity; }
  void SetVelocity(const Vec2& velocity);
  void SetAngularVelocity(float velocity);  // degrees a second
  void AddForce(const Vec2& force, ForceMode mode = ForceMode::Force);

  void Describe(Fields& fields) override;
  void OnFixedUpdate() override;

 private:
  float _mass = 1;
  Vec2 _velocity{0, 0};
  float _angularVelocity = 0;
};

struct Contact2D {
  Ref<Collider2D> own;
  Ref<Collider2D> other;
};

// As IContactReceiver, for flat colliders. At least one of the two needs a RigidBody2D.
class IContactReceiver2D {
 public:
  virtual ~IContactReceiver2D() = default;
  virtual void OnCollisionEnter2D(const Contact2D&) {}
  virtual void OnCollisionExit2D(const Contact2D&) {}
  virtual void OnTriggerEnter2D(const Contact2D&) {}
  virtual void OnTriggerExit2D(const Contact2D&) {}
};

class Physics2D {
 public:
  // The first collider on a ray through the world, as a camera looks at them.
  static Ref<Collider2D> RayIntersection(const Vec3& origin, const Vec3& direction,
                                         LayerMask mask = LayerMask::Everything());
};
