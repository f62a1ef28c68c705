#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/sibling_list.h"

// Notified when a transform's world pose may have changed, and not again until somebody has read
// the pose. So it should only take a note.
class TransformWatch {
 public:
  virtual ~TransformWatch() = default;
  virtual void OnMoved() = 0;
};

// An object's place in the tree and in the world: x right, y up, z forward, one unit a metre.
class Transform : public Component {
 public:
  Transform() = default;
  ~Transform() override;

  virtual Vec3 LocalPosition() const { return _position; }
  virtual void SetLocalPosition(const Vec3& position);
  const Quat& LocalRotation() const { return _rotation; }
  void SetLocalRotation(const Quat& rotation);
  const Vec3& LocalScale() const { return _scale; }
  void SetLocalScale(const Vec3& scale);

  Vec3 Position() const { return Vec3(WorldMatrix()[3]); }
  void SetPosition(const Vec3& position);
  Quat Rotation() const;
  void SetRotation(const Quat& rotation);
  void SetPositionAndRotation(const Vec3& position, const Quat& rotation);
  Vec3 WorldScale() const;

  // Degrees, read as 0 to 360, applied z, then x, then y.
  Vec3 EulerAngles() const;
  void SetEulerAngles(const Vec3& degrees);
  Vec3 LocalEulerAngles() const;
  void SetLocalEulerAngles(const Vec3& degrees);

  Vec3 Right() const;
  Vec3 Up() const;
  Vec3 Forward() const;
  void SetForward(const Vec3& direction);
  void LookAt(const Vec3& point, const Vec3& up = {0, 1, 0});
  void Translate(const Vec3& way, bool ownAxes = true);
  void Rotate(const Vec3& degrees, bool ownAxes = true);

  const Mat4& WorldMatrix() const;
  Mat4 InverseWorldMatrix() const;
  Vec3 PointToWorld(const Vec3& local) const;
  Vec3 PointToLocal(const Vec3& world) const;
  Vec3 DirectionToLocal(const Vec3& world) const;
  Vec3 VectorToWorld(const Vec3& local) const;  // turned and scaled

  Transform* Parent() const { return _parent; }
  Transform& Root();
  // None detaches. Keeps the pose in the world, or the local values.
  void SetParent(Transform* parent, bool keepWorldPose = true);
  bool IsBelow(const Transform& other) const;  // also true for itself

  int ChildCount() const { return static_cast<int>(_children.size()); }
  Transform& Child(int index) const { return *_children.at(static_cast<size_t>(index)); }
  // A copy: children may come and go while it is walked.
  std::vector<Ref<Transform>> Children() const;
  Ref<Transform> Find(std::string_view path) const;  // "Canvas/Panel", by names below this one

  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling();

  // The order or set of children has changed; canvases and layouts look at it.
  uint32_t ChildrenVersion() const { return _childrenVersion; }

  void AddWatch(TransformWatch& watch) { _watches.push_back(&watch); }
  void RemoveWatch(TransformWatch& watch) { std::erase(_watches, &watch); }

 protected:
  void MarkMoved();
  virtual void OnParentChanged() {}

 private:
  friend class SceneObject;
  friend class World;
  SiblingList& Siblings() const;
  void ChildrenReordered() { ++_childrenVersion; }

  Vec3 _position{0, 0, 0};
  Quat _rotation{1, 0, 0, 0};
  Vec3 _scale{1, 1, 1};
  Transform* _parent = nullptr;
  SiblingList _children;
  uint32_t _childrenVersion = 0;
  std::vector<TransformWatch*> _watches;
  mutable Mat4 _world{1.0f};
  mutable bool _moved = true;  // _world is out of date; so are those of everything below
};
