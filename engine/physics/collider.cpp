/*
 * Gives objects the shapes by which they touch others. A collider makes its ColliderShape when it
 * is first needed, enters it into the CollisionWorld when enabled and takes it out when disabled.
 * Setters store a value and mark the shape as changed, and the work is left until later: bounds
 * and closest points go through Current, which brings the shape up to date first. A fault in the
 * measures is logged but does not stop the collider from being enabled.
 */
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

// Without two carriers nothing passes. Carriers of the same character pass each other, and so do a
// motor and a non-motor of two different characters. Two motors of different characters do not,
// unless one hangs below the other.
bool ColliderCarrier::DoPass(const ColliderCarrier* first, const ColliderCarrier* second) {
  if (!first || !second) return false;
  const ColliderCarrier *character = first->Character(), *other = second->Character();
  if (character && other && (character == other || first->IsMotor() != second->IsMotor()))
    return true;
  return (first->IsMotor() && second->GetTransform().IsBelow(first->GetTransform())) ||
         (second->IsMotor() && first->GetTransform().IsBelow(second->GetTransform()));
}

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
  if (const char* fault = Fault()) Log::Error(fault, this);
  // The shape outlives OnDisable, so enabling the collider again reuses it.
  if (!_shape) _shape = std::make_unique<ColliderShape>(*this);
  CollisionWorld::Get().Add(*_shape);
}

void Collider::OnDisable() {
  if (!_shape) return;
  CollisionWorld::Get().Remove(*_shape);
  // A body that is only hidden keeps its contacts until it is back.
  bool isHidden = IsEnabled() && !Owner().ActiveInHierarchy() && !Owner().IsDestroyPending();
  ColliderCarrier* carrier = _shape->carrier.Get();
  // If the carrier is still active, only a part of the body was hidden, and its contacts are
  // forgotten at once.
  if (!isHidden || !carrier || carrier->Owner().ActiveInHierarchy())
    Contacts::Get().Forget(*_shape);
}

void Collider::ShapeChanged() {
  if (!_shape) return;
  _shape->isChanged = true;
  CollisionWorld::Get().MarkDirty(*_shape);
}

template <class T>
void Collider::Change(T& measure, const T& value) {
  if (measure == value) return;
  // NaN equals nothing, not even itself, so it gets past the comparison above and is refused here;
  // the old value stays.
  if (!IsFinite(value)) return Log::Error("a measure that is not finite is refused", this);
  measure = value;
  ShapeChanged();
}

void Collider::SetTrigger(bool isTrigger) {
  if (_isTrigger == isTrigger) return;
  _isTrigger = isTrigger;
  ShapeChanged();
}

// A disabled collider has a place, too, though nothing touches it.
const ColliderShape& Collider::Current() const {
  if (!_shape) _shape = std::make_unique<ColliderShape>(const_cast<Collider&>(*this));
  // A shape in the world is brought up to date together with all other pending changes, one
  // outside it on its own.
  if (_shape->isInWorld)
    CollisionWorld::Get().Flush();
  else
    _shape->Refresh();
  return *_shape;
}

Bounds Collider::WorldBounds() const {
  const ColliderShape& shape = Current();
  // A shape of no kind has no extent to report, so the result is an empty box at the object's
  // position.
  if (shape.kind == ColliderShape::Kind::None) return {GetTransform().Position(), Vec3(0)};
  return Bounds::FromMinMax(shape.low, shape.high);
}

Vec3 Collider::ClosestPoint(const Vec3& point) const { return Current().ClosestPoint(point); }

Ref<ColliderCarrier> Collider::Carrier() const {
  if (_shape && _shape->isInWorld) {
    CollisionWorld::Get().Flush();
    return _shape->carrier;
  }
  // Outside the world the carrier noted in the shape may be out of date, so the parents are
  // searched instead.
  return Owner().GetInParents<ColliderCarrier>(true);
}

Ref<RigidBody> Collider::Body() const {
  Ref<ColliderCarrier> carrier = Carrier();
  return carrier ? carrier->Get<RigidBody>() : Ref<RigidBody>();
}

const char* BoxCollider::Fault() const {
  bool isSolid = _size.x > 0 && _size.y > 0 && _size.z > 0;
  return isSolid ? nullptr : "a box without a size above 0 touches nothing";
}

void BoxCollider::SetCenter(const Vec3& center) { Change(_center, center); }

void BoxCollider::SetSize(const Vec3& size) { Change(_size, size); }

void BoxCollider::Describe(Fields& fields) {
  Collider::Describe(fields);
  fields("center", _center);
  fields("size", _size);
}

const char* SphereCollider::Fault() const {
  return _radius > 0 ? nullptr : "a sphere without a radius above 0 touches nothing";
}

void SphereCollider::SetCenter(const Vec3& center) { Change(_center, center); }

void SphereCollider::SetRadius(float radius) { Change(_radius, radius); }

float SphereCollider::RadiusUnder(const Vec3& scale) const {
  // A ball stays round under uneven scale and follows the largest axis: 0.5 under (1, 3, 2) gives
  // 1.5.
  return _radius * std::max({scale.x, scale.y, scale.z});
}

void SphereCollider::Describe(Fields& fields) {
  Collider::Describe(fields);
  fields("center", _center);
  fields("radius", _radius);
}

const char* CapsuleCollider::Fault() const {
  return _radius > 0 ? nullptr : "a capsule without a radius above 0 touches nothing";
}

void CapsuleCollider::SetCenter(const Vec3& center) { Change(_center, center); }

void CapsuleCollider::SetRadius(float radius) { Change(_radius, radius); }

void CapsuleCollider::SetHeight(float height) { Change(_height, height); }

void CapsuleCollider::SetDirection(CapsuleDirection direction) {
  if (_direction == direction) return;
  _direction = direction;
  ShapeChanged();
}

float CapsuleCollider::RadiusUnder(const Vec3& scale) const {
  // The direction serves as an axis index from 0 to 2. For 1 the two axes across are 2 and 0, and
  // the larger of their scales widens the capsule.
  const int along = static_cast<int>(_direction);
  return _radius * std::max(scale[(along + 1) % 3], scale[(along + 2) % 3]);
}

float CapsuleCollider::ReachUnder(const Vec3& scale) const {
  // The distance from the middle to the centre of an end ball, as the height includes both caps:
  // height 2 and radius 0.5 give 0.5. A height of 0.8 would give -0.1, so it becomes 0 and the
  // capsule a ball.
  return std::max(0.0f, _height * scale[static_cast<int>(_direction)] / 2 - RadiusUnder(scale));
}

void CapsuleCollider::Describe(Fields& fields) {
  Collider::Describe(fields);
  fields("center", _center);
  fields("radius", _radius);
  fields("height", _height);
  fields("direction", _direction);
}

const char* MeshCollider::Fault() const {
  bool isReadable = _mesh && _mesh->IsReadable() && _mesh->VertexCount() > 2;
  return isReadable ? nullptr : "a mesh collider without a readable mesh touches nothing";
}

const Shared<Mesh>& MeshCollider::GetMesh() const { return _mesh; }

void MeshCollider::SetMesh(Shared<Mesh> mesh) {
  _mesh = std::move(mesh);
  // Unlike the other setters, this one does not skip an equal value, so setting the same mesh
  // again also renews the shape.
  if (_mesh) MeshShape::Drop(*_mesh);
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
