#pragma once

#include <memory>

#include "engine/core/enum_names.h"
#include "engine/scene/component.h"

class Collider;
class ColliderShape;
class Mesh;
class RigidBody;

struct SurfaceMaterial {
  float friction = 0.6f;
  float bounce = 0;  // 0 to 1

  void Describe(Fields& fields);
  bool operator==(const SurfaceMaterial&) const = default;
};

// What a collider belongs to and moves with: a RigidBody, or a character's Motor. It carries the
// colliders on its object and below, down to the next carrier. Colliders without one are static.
class ColliderCarrier : public Component {
 public:
  // ---- What the physics step asks
  virtual bool IsMotor() const { return false; }  // comes before a body on the same object
  virtual bool IsFree() const { return false; }   // moved by forces alone
  virtual bool Feels(Collider&) { return true; }  // false: no solid contact with this one
  virtual Vec3 SpeedBeforeContact(const Vec3& /*point*/) const { return {0, 0, 0}; }
  virtual float ContactMass() const { return 1; }
  virtual const ColliderCarrier* Character() const { return IsMotor() ? this : nullptr; }

  // Whether two carriers pass through each other: a character and its own limbs, limbs of one
  // character, and a runner and somebody else's limbs, which would be shot away.
  static bool DoPass(const ColliderCarrier* first, const ColliderCarrier* second);
};

// A solid or a trigger in the world. It follows its object's pose and scale; every change, also
// one of a transform above it, counts from the next query on.
class Collider : public Component {
 public:
  Collider();
  ~Collider() override;

  bool IsTrigger() const { return _isTrigger; }
  void SetTrigger(bool isTrigger);
  const SurfaceMaterial& Material() const { return _material; }
  void SetMaterial(const SurfaceMaterial& material) { _material = material; }

  Bounds WorldBounds() const;
  Vec3 ClosestPoint(const Vec3& point) const;  // a point inside is returned as it is

  Ref<ColliderCarrier> Carrier() const;  // none for a static collider
  Ref<RigidBody> Body() const;           // the carrier, or the body beside the carrying motor

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

  ColliderShape* Shape() const { return _shape.get(); }  // none before somebody needed it

 protected:
  void ShapeChanged();
  template <class T>
  void Change(T& measure, const T& value);               // refuses what is not finite
  virtual const char* Fault() const { return nullptr; }  // why it can touch nothing

 private:
  const ColliderShape& Current() const;

  bool _isTrigger = false;
  SurfaceMaterial _material;
  mutable std::unique_ptr<ColliderShape> _shape;  // in the world while enabled
};

class BoxCollider : public Collider {
 public:
  const Vec3& Center() const { return _center; }
  void SetCenter(const Vec3& center);
  const Vec3& Size() const { return _size; }
  void SetSize(const Vec3& size);

  void Describe(Fields& fields) override;

 private:
  const char* Fault() const override;

  Vec3 _center{0, 0, 0};
  Vec3 _size{1, 1, 1};
};

// Under a scale that differs by axis it takes the largest.
class SphereCollider : public Collider {
 public:
  const Vec3& Center() const { return _center; }
  void SetCenter(const Vec3& center);
  float Radius() const { return _radius; }
  void SetRadius(float radius);
  float RadiusUnder(const Vec3& scale) const;  // of at least 0

  void Describe(Fields& fields) override;

 private:
  const char* Fault() const override;

  Vec3 _center{0, 0, 0};
  float _radius = 0.5f;
};

enum class CapsuleDirection { X, Y, Z };
ENUM_NAMES(CapsuleDirection, X, Y, Z)

class CapsuleCollider : public Collider {
 public:
  const Vec3& Center() const { return _center; }
  void SetCenter(const Vec3& center);
  float Radius() const { return _radius; }
  void SetRadius(float radius);
  float Height() const { return _height; }  // with both round ends; never less than a sphere
  void SetHeight(float height);
  CapsuleDirection Direction() const { return _direction; }
  void SetDirection(CapsuleDirection direction);
  // Its radius under a scale of at least 0, and how far the middle of each round end then is from
  // the centre.
  float RadiusUnder(const Vec3& scale) const;
  float ReachUnder(const Vec3& scale) const;

  void Describe(Fields& fields) override;

 private:
  const char* Fault() const override;

  Vec3 _center{0, 0, 0};
  float _radius = 0.5f;
  float _height = 2;
  CapsuleDirection _direction = CapsuleDirection::Y;
};

class MeshCollider : public Collider {
 public:
  const Shared<Mesh>& GetMesh() const;
  void SetMesh(Shared<Mesh> mesh);
  bool IsConvex() const { return _isConvex; }  // only a convex one moves with a body
  void SetConvex(bool isConvex);

  void Describe(Fields& fields) override;

 private:
  const char* Fault() const override;

  Shared<Mesh> _mesh;
  bool _isConvex = false;
};
