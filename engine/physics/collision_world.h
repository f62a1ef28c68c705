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
  static void Drop(const Mesh& mesh);  // the next one who asks gets it as it is then
  MeshShape(const Mesh& mesh, const Vec3& scale, bool isConvex);
  ~MeshShape();

  bool isConvex;
  std::vector<Triangle> triangles;
  Vec3 low{0, 0, 0}, high{0, 0, 0};
  std::unique_ptr<btConvexHullShape> hull;       // a convex one's
  std::unique_ptr<btBvhTriangleMeshShape> soup;  // the others'

  template <class Call>
  void ForEach(const Vec3& from, const Vec3& to, Call&& call) const {
    if (triangles.size() > 24 && soup) return ForEachInTree(from, to, call);
    for (const Triangle& triangle : triangles)
      if (Touches(triangle, from, to)) call(triangle);
  }

 private:
  static bool Touches(const Triangle& t, const Vec3& from, const Vec3& to) {
    for (int i = 0; i < 3; ++i)
      if (std::max({t.a[i], t.b[i], t.c[i]}) < from[i] ||
          std::min({t.a[i], t.b[i], t.c[i]}) > to[i])
        return false;
    return true;
  }
  void ForEachInTree(const Vec3& from, const Vec3& to,
                     const std::function<void(const Triangle&)>& call) const;

  std::vector<Vec3> _points;
  std::vector<int> _indices;
  std::unique_ptr<btTriangleIndexVertexArray> _arrays;
};

struct TouchingPair;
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

// Who stands around a shape that travels; good until it leaves the place or something there
// changes.
struct Neighbourhood {
  struct Entry {
    Vec3 low, high;
    ColliderShape* shape;
  };
  std::vector<Entry> statics;
  Vec3 middle{0, 0, 0};  // of the question that it answered first
  Vec3 low{0, 0, 0}, high{0, 0, 0};
  uint32_t version = 0;
};

// A collider as it stands in the world.
class ColliderShape final : public TransformWatch {
 public:
  enum class Kind : uint8_t { None, Box, Round, Hull, Triangles };
  enum class Source : uint8_t { Box, Sphere, Capsule, Mesh };

  explicit ColliderShape(Collider& collider);
  ~ColliderShape() override;
  void OnMoved() override;

  bool Refresh();  // looks at the collider and its transform; false: it stands as before

  int Layer() const { return object.Layer(); }
  bool IsCarriedBy(const Component& wanted) const { return carrierId == wanted.Id(); }
  Vec3 Center() const { return kind == Kind::Round ? (a + b) * 0.5f : box.center; }
  bool Overlaps(const Vec3& from, const Vec3& to) const { return BoxesTouch(low, high, from, to); }

  // The gap between a round shape and this one; infinite when it is further than the reach. Of a
  // mesh a single triangle can be asked.
  Gap GapToRound(const Vec3& first, const Vec3& second, float roundRadius, float reach,
                 const Triangle* part = nullptr) const {
    return kind == Kind::Box ? RoundToBox(first, second, roundRadius, box)
                             : GapToOtherRound(first, second, roundRadius, reach, part);
  }
  // The same for a box that is shifted.
  Gap GapToBox(const BoxCore& other, const Vec3& shift, float reach,
               const Triangle* part = nullptr) const;
  // The gap between this shape, shifted, and another one. A triangle mesh is only ever the other.
  Gap GapTo(const ColliderShape& other, const Vec3& shift, float reach,
            const Triangle* part = nullptr) const;
  // How far something gets along a way until it is as near to this shape as it is to keep; false
  // when it passes. The box is that of the whole way, the distance its length on the way in.
  // `measure(shift, part)` answers the gap there.
  template <class Measure>
  bool FindTouch(const Vec3& from, const Vec3& to, const Vec3& direction, float keep,
                 const Measure& measure, float& distance, Gap& gap) const;
  Vec3 ClosestPoint(const Vec3& point) const;
  bool Raycast(const Vec3& origin, const Vec3& direction, float& distance, Vec3& normal) const;

  Collider& collider;
  SceneObject& object;
  const uint32_t order;  // of creation
  const Source source;
  Kind kind = Kind::None;
  bool isTrigger = false;
  bool isInWorld = false;
  bool isDirty = false;
  bool isChanged = true;  // more than its pose
  bool carrierIsStale = true;

  BoxCore box;  // a mesh uses its centre and axes as its pose
  Vec3 a{0, 0, 0}, b{0, 0, 0};
  float radius = 0;
  std::shared_ptr<const MeshShape> mesh;
  Vec3 low{0, 0, 0}, high{0, 0, 0};

  Ref<ColliderCarrier> carrier;
  uint32_t carrierId = 0;
  size_t parentChain = 0;

  Vec3 stepStart{0, 0, 0};     // its centre when this physics step began
  std::vector<TouchingPair> touches;  // with shapes of a lower rank, see contacts.h
  Neighbourhood near;
  int touchedBy = 0;  // how many others have it in their list
  bool isKeeper = false;
  ContactReceivers receivers, carrierReceivers;

  enum class Place : uint8_t { Nowhere, Static, Carried };
  Place place = Place::Nowhere;
  btDbvtNode* leaf = nullptr;  // of a static one
  size_t placeInCarried = 0, placeInDirty = 0;

 private:
  friend class CollisionWorld;
  Gap GapToOtherRound(const Vec3& first, const Vec3& second, float roundRadius, float reach,
                      const Triangle* part) const;
  Gap GapToConvex(const btConvexShape& other, const btTransform& otherPose, const Vec3& from,
                  const Vec3& to, float reach, const Triangle* part) const;
  void LocalBox(const Vec3& from, const Vec3& to, Vec3& localFrom, Vec3& localTo) const;
  void RefreshCarrier();
  void TakePose(const Mat4& matrix);

  Mat4 _matrix{0.0f};
};

// The distance to something convex is convex along a straight way, so that the tangent never leads
// past the first touch. A mesh is tried triangle by triangle.
template <class Measure>
bool ColliderShape::FindTouch(const Vec3& from, const Vec3& to, const Vec3& direction, float keep,
                              const Measure& measure, float& distance, Gap& gap) const {
  bool found = false;
  auto approach = [&](const Triangle* part) {
    float at = 0;
    for (int round = 0; round < 64; ++round) {
      Gap now = measure(direction * at, part);
      float left = now.distance - keep;
      if (!std::isfinite(left)) return;
      if (left < 1e-4f) {
        found = true;
        distance = at;
        gap = now;
        return;
      }
      float speed = -glm::dot(now.normal, direction);
      if (speed < 1e-5f) return;
      at += left / speed;
      if (at > distance) return;
    }
  };
  if (kind != Kind::Triangles) {
    approach(nullptr);
    return found;
  }
  Vec3 localFrom, localTo;
  LocalBox(from - keep, to + keep, localFrom, localTo);
  mesh->ForEach(localFrom, localTo, [&](const Triangle& triangle) { approach(&triangle); });
  return found;
}

// The boxes of all shapes that move. There are a few hundred, so that looking at each, four at a
// time, is quicker than keeping them sorted.
class MovingBoxes {
 public:
  void Set(size_t place, const Vec3& low, const Vec3& high) {
    if (place / 4 >= _groups.size()) _groups.resize(place / 4 + 1, kNowhere);
    Group& group = _groups[place / 4];
    for (int i = 0; i < 3; ++i) {
      group.low[i][place % 4] = low[i];
      group.high[i][place % 4] = high[i];
    }
  }
  void Clear(size_t place) { Set(place, Vec3(1e30f), Vec3(-1e30f)); }

  // Calls with the place of every box that overlaps this one.
  template <class Call>
  void Visit(const Vec3& from, const Vec3& to, Call&& call) const {
    Four least[3], most[3];
    for (int i = 0; i < 3; ++i) {
      least[i] = Four{} + from[i];
      most[i] = Four{} + to[i];
    }
    for (size_t place = 0; place < _groups.size(); ++place) {
      const Group& group = _groups[place];
      auto touches = (group.low[0] <= most[0]) & (group.high[0] >= least[0]) &
                     (group.low[1] <= most[1]) & (group.high[1] >= least[1]) &
                     (group.low[2] <= most[2]) & (group.high[2] >= least[2]);
      Two any = reinterpret_cast<Two>(touches);
      if ((any[0] | any[1]) == 0) continue;
      for (size_t i = 0; i < 4; ++i)
        if (touches[i]) call(place * 4 + i);
    }
  }

 private:
  using Four [[gnu::vector_size(16)]] = float;
  using Two [[gnu::vector_size(16)]] = long long;
  struct Group {
    Four low[3], high[3];
  };
  static constexpr Group kNowhere{
      {Four{1e30f, 1e30f, 1e30f, 1e30f}, Four{1e30f, 1e30f, 1e30f, 1e30f},
       Four{1e30f, 1e30f, 1e30f, 1e30f}},
      {Four{-1e30f, -1e30f, -1e30f, -1e30f}, Four{-1e30f, -1e30f, -1e30f, -1e30f},
       Four{-1e30f, -1e30f, -1e30f, -1e30f}}};
  std::vector<Group> _groups;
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
  void VisitCarried(const Vec3& from, const Vec3& to, Call&& call) const {
    _boxes.Visit(from, to, [&](size_t place) { call(*carriedShapes[place]); });
  }
  template <class Call>
  void VisitStatics(const Vec3& from, const Vec3& to, Call&& call) const {
    auto touches = [&](const btDbvtNode* node) {
      const btScalar *low = node->volume.Mins(), *high = node->volume.Maxs();
      return (low[0] <= to.x) & (high[0] >= from.x) & (low[1] <= to.y) & (high[1] >= from.y) &
             (low[2] <= to.z) & (high[2] >= from.z);
    };
    if (!_statics.m_root || !touches(_statics.m_root)) return;
    const btDbvtNode* stack[kDeepest];
    int count = 0;
    stack[count++] = _statics.m_root;
    while (count > 0) {
      const btDbvtNode* node = stack[--count];
      if (node->isleaf()) {
        call(*static_cast<ColliderShape*>(node->data));
      } else if (count + 2 <= kDeepest) {
        stack[count] = node->childs[0];
        count += touches(node->childs[0]);
        stack[count] = node->childs[1];
        count += touches(node->childs[1]);
      }
    }
  }
  // The same for somebody who asks in every step.
  template <class Call>
  void VisitAll(ColliderShape& asker, const Vec3& from, const Vec3& to, Call&& call) {
    Neighbourhood& near = asker.near;
    if (near.version != staticsVersion || near.low.x > from.x || near.low.y > from.y ||
        near.low.z > from.z || near.high.x < to.x || near.high.y < to.y || near.high.z < to.z)
      LookAround(near, from, to);
    // By place: the call may change the world and with it this list.
    for (size_t i = 0; i < near.statics.size(); ++i) {
      const Neighbourhood::Entry& entry = near.statics[i];
      if (BoxesTouch(entry.low, entry.high, from, to)) call(*entry.shape);
    }
    VisitCarried(from, to, call);
  }
  template <class Call>
  void VisitAll(const Vec3& from, const Vec3& to, Call&& call) const {
    VisitStatics(from, to, call);
    VisitCarried(from, to, call);
  }
  // Along a ray that may become shorter on the way.
  template <class Call>
  void VisitRay(const Vec3& origin, const Vec3& direction, const Vec3& margin,
                const float& distance, Call&& call) const {
    Vec3 end = origin + direction * distance;
    VisitCarried(glm::min(origin, end) - margin, glm::max(origin, end) + margin, call);
    if (!_statics.m_root) return;
    const btDbvtNode* stack[kDeepest];
    int count = 0;
    stack[count++] = _statics.m_root;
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

  std::vector<ColliderShape*> carriedShapes;
  uint32_t staticsVersion = 1;  // goes up when a static collider appears, moves or goes
  uint32_t nextOrder = 0;

 private:
  static constexpr int kDeepest = 512;
  void RefreshDirty();
  void LookAround(Neighbourhood& near, const Vec3& from, const Vec3& to) const;
  void Leave(ColliderShape& shape);
  void Enter(ColliderShape& shape, ColliderShape::Place place);

  btDbvt _statics;
  MovingBoxes _boxes;  // of the carried shapes, in their order
  std::vector<ColliderShape*> _dirty;
  int _insertedSinceBalance = 0;
};
