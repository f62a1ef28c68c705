#include "engine/physics/collider.h"

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/physics/collision_world.h"
#include "engine/physics/contacts.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh.h"

REGISTER_TYPE(ColliderCarrier, "ColliderCarrier", Component);
REGISTER_TYPE(Collider, "Collider", Component);
REGISTER_TYPE(BoxCollider, "BoxCollider", Collider);
REGISTER_TYPE(SphereCollider, "SphereCollider", Collider);
REGISTER_TYPE(CapsuleCollider, "CapsuleCollider", Collider);
REGISTER_TYPE(MeshCollider, "MeshCollider", Collider);

void SurfaceMaterial::Describe(Fields& fields) {
  fields("friction", friction);
  fields("bounce", bounce);
}

Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::Describe(Fields& fields) {
  fields("trigger", _isTrigger);
  fields("material", _material);
}

void Collider::OnEnable() {
  if (!_shape) _shape = std::make_unique<ColliderShape>(*this);
  CollisionWorld::Get().Add(*_shape);
}

void Collider::OnDisable() {
  if (!_shape) return;
  CollisionWorld::Get().Remove(*_shape);
  // A body that is only hidden keeps its contacts until it is back.
  bool isHidden = IsEnabled() && !Owner().ActiveInHierarchy() && !Owner().IsDestroyPending();
  ColliderCarrier* carrier = _shape->carrier.Get();
  if (!isHidden || !carrier || carrier->Owner().ActiveInHierarchy())
    Contacts::Get().Forget(*_shape);
}

void Collider::ShapeChanged() {
  if (_shape && _shape->isInWorld) CollisionWorld::Get().MarkDirty(*_shape);
}

void Collider::SetTrigger(bool isTrigger) {
  if (_isTrigger == isTrigger) return;
  _isTrigger = isTrigger;
  ShapeChanged();
}

Bounds Collider::WorldBounds() const {
  if (!_shape || !_shape->isInWorld) return {GetTransform().Position(), Vec3(0)};
  CollisionWorld::Get().Flush();
  return Bounds::FromMinMax(_shape->low, _shape->high);
}

Vec3 Collider::ClosestPoint(const Vec3& point) const {
  if (!_shape || !_shape->isInWorld) return point;
  CollisionWorld::Get().Flush();
  return _shape->ClosestPoint(point);
}

Ref<ColliderCarrier> Collider::Carrier() const {
  if (_shape && _shape->isInWorld) {
    CollisionWorld::Get().Flush();
    return _shape->carrier;
  }
  return Owner().GetInParents<ColliderCarrier>(true);
}

Ref<RigidBody> Collider::Body() const {
  Ref<ColliderCarrier> carrier = Carrier();
  return carrier ? carrier->Get<RigidBody>() : Ref<RigidBody>();
}

void BoxCollider::SetCenter(const Vec3& center) {
  if (_center == center) return;
  _center = center;
  ShapeChanged();
}

void BoxCollider::SetSize(const Vec3& size) {
  if (_size == size) return;
  _size = size;
  ShapeChanged();
}

void BoxCollider::Describe(Fields& fields) {
  Collider::Describe(fields);
  fields("center", _center);
  fields("size", _size);
}

void SphereCollider::SetCenter(const Vec3& center) {
  if (_center == center) return;
  _center = center;
  ShapeChanged();
}

void SphereCollider::SetRadius(float radius) {
  if (_radius == radius) return;
  _radius = radius;
  ShapeChanged();
}

void SphereCollider::Describe(Fields& fields) {
  Collider::Describe(fields);
  fields("center", _center);
  fields("radius", _radius);
}

void CapsuleCollider::SetCenter(const Vec3& center) {
  if (_center == center) return;
  _center = center;
  ShapeChanged();
}

void CapsuleCollider::SetRadius(float radius) {
  if (_radius == radius) return;
  _radius = radius;
  ShapeChanged();
}

void CapsuleCollider::SetHeight(float height) {
  if (_height == height) return;
  _height = height;
  ShapeChanged();
}

void CapsuleCollider::SetDirection(CapsuleDirection direction) {
  if (_direction == direction) return;
  _direction = direction;
  ShapeChanged();
}

void CapsuleCollider::Describe(Fields& fields) {
  Collider::Describe(fields);
  fields("center", _center);
  fields("radius", _radius);
  fields("height", _height);
  fields("direction", _direction);
}

const Shared<Mesh>& MeshCollider::GetMesh() const { return _mesh; }

void MeshCollider::SetMesh(Shared<Mesh> mesh) {
  _mesh = std::move(mesh);
  ShapeChanged();
}

void MeshCollider::SetConvex(bool isConvex) {
  if (_isConvex == isConvex) return;
  _isConvex = isConvex;
  ShapeChanged();
}

void MeshCollider::Describe(Fields& fields) {
  Collider::Describe(fields);
  fields("mesh", _mesh);
  fields("convex", _isConvex);
}
