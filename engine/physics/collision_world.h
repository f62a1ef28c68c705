#pragma once

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <memory>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/physics/shape_maths.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_object.h"

// The inside of engine/physics, shared with engine/motor: where every collider stands.

class btBvhTriangleMeshShape;
class btConvexHullShape;
class btConvexShape;
class btTriangleIndexVertexArray;

// A mesh at one scale, in its object's axes; colliders share it.
class MeshShape {
 public:
  static std::shared_ptr<const MeshShape> Find(const Shared<Mesh>& mesh, const Vec3& scale,
                                               bool isConvex);
  MeshShape(const Mesh& mesh, const Vec3& scale, bool isConvex);
  ~MeshShape();

  bool isConvex;
  std::vector<Triangle> triangles;
  Vec3 low{0, 0, 0}, high{0, 0, 0};
  std::unique_ptr<btConvexHullShape> hull;         // a convex one's
  std::unique_ptr<btBvhTriangleMeshShape> soup;    // the others'

  template <class Call>
  void ForEach(const Vec3& from, const Vec3& to, Call&& call) const {
    if (triangles.size() > 24 && soup) return ForEachInTree(from, to, call);
    for (const Triangle& triangle : triangles)
      if (Touches(triangle, from, to)) call(triangle);
  }

 private:
  static bool Touches(const Triangle& t, const Vec3& from, const Vec3& to) {
    for (int i = 0; i < 3; ++i)
      if (std::max({t.a[i], t.b[i], t.c[i]}) < from[i] || std::min({t.a[i], t.b[i], t.c[i]}) > to[i])
        return false;
    return true;
  }
  void ForEachInTree(const Vec3& from, const Vec3& to,
                     const std::function<void(const Triangle&)>& call) const;

  std::vector<Vec3> _points;
  std::vector<int> _indices;
  std::unique_ptr<btTriangleIndexVertexArray> _arrays;
};

struct Touch;
class IContactReceiver;

// Who on an object hears contacts; looked up again only after its components have changed.
class ContactReceivers {
 public:
  struct Entry {
    Ref<Component> component;
    IContactReceiver* receiver;
  };
  const std::vector<Entry>& Of(SceneObject& object);

 private:
  std::vector<Entry> _entries;
  uint32_t _object = 0, _lastComponent = 0;
  size_t _count = 0;
};

// A collider as it stands in the world.
class ColliderShape final : public TransformWatch {
 public:
  enum class Kind : uint8_t { None, Box, Round, Hull, Triangles };

  explicit ColliderShape(Collider& collider);
  ~ColliderShape() override;
  void OnMoved() override;

  int Layer() const { return object.Layer(); }
  bool IsCarriedBy(const Component& wanted) const { return carrierId == wanted.Id(); }
  Vec3 Center() const { return kind == Kind::Round ? (a + b) * 0.5f : box.center; }
  bool Overlaps(const Vec3& from, const Vec3& to) const {
    return low.x <= to.x && high.x >= from.x && low.y <= to.y && high.y >= from.y &&
           low.z <= to.z && high.z >= from.z;
  }

  // The gap between a round shape and this one; infinite when it is further than the reach.
  Gap GapToRound(const Vec3& first, const Vec3& second, float roundRadius, float reach) const;
  // The same for a box that is shifted.
  Gap GapToBox(const BoxCore& other, const Vec3& shift, float reach) const;
  // The gap between this shape, shifted, and another one. A triangle mesh is only ever the other.
  Gap GapTo(const ColliderShape& other, const Vec3& shift, float reach) const;
  Vec3 ClosestPoint(const Vec3& point) const;
  bool Raycast(const Vec3& origin, const Vec3& direction, float& distance, Vec3& normal) const;

  Collider& collider;
  SceneObject& object;
  const uint32_t order;  // of creation
  Kind kind = Kind::None;
  bool isTrigger = false;
  bool isInWorld = false;
  bool isDirty = false;
  bool carrierIsStale = true;

  BoxCore box;  // a mesh uses its centre and axes as its pose
  Vec3 a{0, 0, 0}, b{0, 0, 0};
  float radius = 0;
  std::shared_ptr<const MeshShape> mesh;
  Vec3 low{0, 0, 0}, high{0, 0, 0};

  Ref<ColliderCarrier> carrier;
  uint32_t carrierId = 0;
  size_t parentChain = 0;

  Vec3 stepStart{0, 0, 0};  // its centre when this physics step began
  std::vector<Touch> touches;  // with shapes of a lower rank, see contacts.h
  int touchedBy = 0;           // how many others have it in their list
  bool isKeeper = false;
  ContactReceivers receivers, carrierReceivers;

  btDbvtNode* leaf = nullptr;
  btDbvt* tree = nullptr;
  size_t placeInCarried = 0;

 private:
  friend class CollisionWorld;
  Gap GapToConvex(const btConvexShape& other, const btTransform& otherPose, const Vec3& from,
                  const Vec3& to, float reach) const;
  void Refresh();
  void RefreshCarrier();
  void TakePose();
};

class CollisionWorld {
 public:
  static CollisionWorld& Get();

  CollisionWorld() = default;
  CollisionWorld(const CollisionWorld&) = delete;
  CollisionWorld& operator=(const CollisionWorld&) = delete;

  void Add(ColliderShape& shape);
  void Remove(ColliderShape& shape);
  void MarkDirty(ColliderShape& shape);
  // Everybody below this object may belong to another carrier now.
  void CarriersChanged(SceneObject& object);

  // Takes over what has moved or changed since the last question.
  void Flush() {
    if (!_dirty.empty()) RefreshDirty();
  }

  // Every shape whose box overlaps this one; a few more may come. Flush first.
  template <class Call>
  void Visit(const btDbvt& tree, const Vec3& from, const Vec3& to, Call&& call) const {
    if (!tree.m_root) return;
    const btDbvtNode* stack[kDeepest];
    int count = 0;
    stack[count++] = tree.m_root;
    while (count > 0) {
      const btDbvtNode* node = stack[--count];
      const btVector3 &low = node->volume.Mins(), &high = node->volume.Maxs();
      if (low.x() > to.x || high.x() < from.x || low.z() > to.z || high.z() < from.z ||
          low.y() > to.y || high.y() < from.y)
        continue;
      if (node->isleaf()) {
        call(*static_cast<ColliderShape*>(node->data));
      } else if (count + 2 <= kDeepest) {
        stack[count++] = node->childs[0];
        stack[count++] = node->childs[1];
      }
    }
  }
  template <class Call>
  void VisitAll(const Vec3& from, const Vec3& to, Call&& call) const {
    Visit(statics, from, to, call);
    Visit(carried, from, to, call);
  }
  // Along a ray that may become shorter on the way.
  template <class Call>
  void VisitRay(const btDbvt& tree, const Vec3& origin, const Vec3& direction, const Vec3& margin,
                const float& distance, Call&& call) const {
    if (!tree.m_root) return;
    const btDbvtNode* stack[kDeepest];
    int count = 0;
    stack[count++] = tree.m_root;
    Vec3 inverse;
    for (int i = 0; i < 3; ++i) inverse[i] = direction[i] != 0 ? 1 / direction[i] : 1e30f;
    while (count > 0) {
      const btDbvtNode* node = stack[--count];
      const btVector3 &low = node->volume.Mins(), &high = node->volume.Maxs();
      float enter = 0, leave = distance;
      for (int i = 0; i < 3; ++i) {
        float first = (low[i] - margin[i] - origin[i]) * inverse[i];
        float second = (high[i] + margin[i] - origin[i]) * inverse[i];
        enter = std::max(enter, std::min(first, second));
        leave = std::min(leave, std::max(first, second));
      }
      if (enter > leave) continue;
      if (node->isleaf()) {
        call(*static_cast<ColliderShape*>(node->data));
      } else if (count + 2 <= kDeepest) {
        stack[count++] = node->childs[0];
        stack[count++] = node->childs[1];
      }
    }
  }

  btDbvt statics, carried;
  std::vector<ColliderShape*> carriedShapes;
  uint32_t staticsVersion = 0;  // goes up when a static collider appears, moves or goes
  uint32_t nextOrder = 0;

 private:
  static constexpr int kDeepest = 512;
  void RefreshDirty();
  void Leave(ColliderShape& shape);
  void Enter(ColliderShape& shape);

  std::vector<ColliderShape*> _dirty;
  int _insertedSinceBalance = 0;
};
