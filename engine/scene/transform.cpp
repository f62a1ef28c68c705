/*
 * Keeps an object's local pose and derives its world pose from the chain of parents. Local setters
 * store a value and mark everything below as moved; WorldMatrix rebuilds a marked matrix at the
 * next read. World-space setters convert to local values and go through the local ones.
 */
#include "engine/scene/transform.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "engine/scene/world.h"

namespace {

// A quaternion too short to be normalised becomes the identity instead of being divided by almost
// zero.
Quat Unit(const Quat& rotation) {
  float length = glm::length(rotation);
  return length > 1e-6f ? rotation / length : Quat(1, 0, 0, 0);
}

}  // namespace

Transform::~Transform() = default;

// Below a place that is marked already everything is marked too, so the walk stops there.
void Transform::MarkMoved() {
  if (_moved) return;
  _moved = true;
  for (TransformWatch* watch : _watches) watch->OnMoved();
  for (Transform* child : _children) child->MarkMoved();
}

const Mat4& Transform::WorldMatrix() const {
  if (_moved) {
    Mat4 local = ToMatrix(LocalPosition(), _rotation, _scale);
    // Reading the parent clears its mark too, so a transform that is up to date has parents that
    // are as well. MarkMoved's early stop relies on that.
    _world = _parent ? _parent->WorldMatrix() * local : local;
    _moved = false;
  }
  return _world;
}

void Transform::SetLocalPosition(const Vec3& position) {
  if (!IsFinite(position)) return Log::Error("a position that is not finite is refused", this);
  if (_position == position) return;
  _position = position;
  MarkMoved();
}

void Transform::SetLocalRotation(const Quat& rotation) {
  if (!IsFinite(rotation)) return Log::Error("a rotation that is not finite is refused", this);
  // Compared before normalising: (2, 0, 0, 0) differs from a stored (1, 0, 0, 0) and marks the
  // transform, though Unit makes both the same.
  if (_rotation == rotation) return;
  _rotation = Unit(rotation);
  MarkMoved();
}

void Transform::SetLocalScale(const Vec3& scale) {
  if (!IsFinite(scale)) return Log::Error("a scale that is not finite is refused", this);
  if (_scale == scale) return;
  _scale = scale;
  MarkMoved();
}

void Transform::SetPosition(const Vec3& position) {
  SetLocalPosition(_parent ? _parent->PointToLocal(position) : position);
}

// Built from the rotations alone, not from the matrix, so scales and mirroring above do not
// disturb it.
Quat Transform::Rotation() const { return _parent ? _parent->Rotation() * _rotation : _rotation; }

void Transform::SetRotation(const Quat& rotation) {
  SetLocalRotation(_parent ? glm::inverse(_parent->Rotation()) * rotation : rotation);
}

void Transform::SetPositionAndRotation(const Vec3& position, const Quat& rotation) {
  SetPosition(position);
  SetRotation(rotation);
}

Vec3 Transform::WorldScale() const {
  const Mat4& world = WorldMatrix();
  // A column's length is the scale of its axis, but has no sign. A scale of (1, -2, 1) without
  // rotation therefore reads back as (-1, 2, 1).
  Vec3 scale(glm::length(Vec3(world[0])), glm::length(Vec3(world[1])), glm::length(Vec3(world[2])));
  // An odd number of mirrored axes shows on the first one.
  if (glm::dot(glm::cross(Vec3(world[0]), Vec3(world[1])), Vec3(world[2])) < 0) scale.x = -scale.x;
  return scale;
}

Vec3 Transform::EulerAngles() const { return ToEulerDegrees(Rotation()); }
void Transform::SetEulerAngles(const Vec3& degrees) { SetRotation(EulerDegrees(degrees)); }
Vec3 Transform::LocalEulerAngles() const { return ToEulerDegrees(_rotation); }
void Transform::SetLocalEulerAngles(const Vec3& degrees) {
  SetLocalRotation(EulerDegrees(degrees));
}

Vec3 Transform::Right() const { return Rotation() * Vec3(1, 0, 0); }
Vec3 Transform::Up() const { return Rotation() * Vec3(0, 1, 0); }
Vec3 Transform::Forward() const { return Rotation() * Vec3(0, 0, 1); }
void Transform::SetForward(const Vec3& direction) { SetRotation(LookRotation(direction)); }

void Transform::LookAt(const Vec3& point, const Vec3& up) {
  Vec3 way = point - Position();
  // A point within about 0.00001 units gives no usable direction, so the rotation stays as it is.
  if (glm::dot(way, way) > 1e-10f) SetRotation(LookRotation(way, up));
}

void Transform::Translate(const Vec3& way, bool ownAxes) {
  SetPosition(Position() + (ownAxes ? Rotation() * way : way));
}

void Transform::Rotate(const Vec3& degrees, bool ownAxes) {
  Quat turn = EulerDegrees(degrees);
  // A turn multiplied on the right acts about the object's own axes, on the left about those of
  // the world.
  if (ownAxes)
    SetLocalRotation(_rotation * turn);
  else
    SetRotation(turn * Rotation());
}

Mat4 Transform::InverseWorldMatrix() const { return glm::inverse(WorldMatrix()); }
Vec3 Transform::PointToWorld(const Vec3& local) const {
  return Vec3(WorldMatrix() * Vec4(local, 1));
}
Vec3 Transform::PointToLocal(const Vec3& world) const {
  return Vec3(InverseWorldMatrix() * Vec4(world, 1));
}
Vec3 Transform::DirectionToLocal(const Vec3& world) const {
  return glm::inverse(Rotation()) * world;
}
Vec3 Transform::VectorToWorld(const Vec3& local) const {
  // A fourth component of 0 leaves out the translation, which PointToWorld includes with a 1.
  return Vec3(WorldMatrix() * Vec4(local, 0));
}

Transform& Transform::Root() { return _parent ? _parent->Root() : *this; }

bool Transform::IsBelow(const Transform& other) const {
  for (const Transform* at = this; at; at = at->_parent)
    if (at == &other) return true;
  return false;
}

void Transform::SetParent(Transform* parent, bool keepWorldPose) {
  if (parent == _parent) return;
  if (parent && parent->IsBelow(*this))
    return Log::Error("an object cannot be its own child", this);
  if (!Owner().IsAlive() || (parent && !parent->Owner().IsAlive())) return;
  // Read before Place, because afterwards these would be worked out through the new parent.
  Vec3 position = Position(), scale = WorldScale();
  Quat rotation = Rotation();

  Ref<Scene> scene = Owner().GetScene();
  World::Place(Owner(), parent, parent ? nullptr : scene.Get());
  if (keepWorldPose) {
    Vec3 parentScale = parent ? parent->WorldScale() : Vec3(1);
    // A world scale of 6 below a parent of scale 2 becomes a local 3. A parent scale of 0 gives 0
    // instead of a division by zero.
    for (int i = 0; i < 3; ++i) _scale[i] = parentScale[i] != 0 ? scale[i] / parentScale[i] : 0;
    _rotation = parent ? Unit(glm::inverse(parent->Rotation()) * rotation) : rotation;
  }
  // Cleared so that MarkMoved does not return early: the watches must hear of the new parent even
  // if the transform was marked before.
  _moved = false;
  MarkMoved();
  OnParentChanged();
  if (keepWorldPose) SetPosition(position);
  // Comes last, so that hooks which wake or sleep here see the final pose.
  World::RefreshActive(Owner());
}

std::vector<Ref<Transform>> Transform::Children() const {
  return {_children.begin(), _children.end()};
}

Ref<Transform> Transform::Find(std::string_view path) const {
  size_t slash = path.find('/');
  std::string_view name = path.substr(0, slash);
  for (Transform* child : _children) {
    if (child->Owner().Name() != name || child->Owner().IsDestroyPending()) continue;
    if (slash == std::string_view::npos) return child;
    // When the rest of the path is not below this child, the next sibling of the same name is
    // tried.
    if (Ref<Transform> found = child->Find(path.substr(slash + 1))) return found;
  }
  return {};
}

SiblingList& Transform::Siblings() const {
  // One list shared by all transforms with neither parent nor scene and refilled at each call, so
  // changes to it are not kept.
  static SiblingList alone;
  if (_parent) return _parent->_children;
  if (Ref<Scene> scene = Owner().GetScene()) return scene->_roots;
  alone.clear();
  alone.push_back(const_cast<Transform*>(this));
  return alone;
}

int Transform::SiblingIndex() const {
  const auto& siblings = Siblings();
  return static_cast<int>(std::ranges::find(siblings, this) - siblings.begin());
}

void Transform::SetSiblingIndex(int index) {
  auto& siblings = Siblings();
  siblings.Remove(this);
  // Limited after the removal: among three siblings two are left, so an index of 9 becomes 2, and
  // -1 becomes 0. SetAsLastSibling relies on this, as it passes the full size.
  siblings.Insert(std::min(static_cast<size_t>(std::max(index, 0)), siblings.size()), this);
  if (_parent) _parent->ChildrenReordered();
}

void Transform::SetAsLastSibling() { SetSiblingIndex(static_cast<int>(Siblings().size())); }
