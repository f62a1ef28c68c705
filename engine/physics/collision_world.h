#pragma once

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <vector>

#include "engine/physics/collider_shape.h"
#include "engine/physics/moving_boxes.h"
#include "engine/scene/layers.h"

// Knows where every collider is. Only for use inside the engine.
class CollisionWorld {
 public:
  static CollisionWorld& Get();

  CollisionWorld() = default;
  CollisionWorld(const CollisionWorld&) = delete;
  CollisionWorld& operator=(const CollisionWorld&) = delete;

  void Add(ColliderShape& shape);
  void Remove(ColliderShape& shape);
  void MarkDirty(ColliderShape& shape);
  // Call this when colliders below the object may belong to another carrier.
  void CarriersChanged(SceneObject& object);

  // Takes over what has moved or changed since the last call.
  void Flush() {
    if (!_dirty.empty()) RefreshDirty();
  }

  // Every shape whose box overlaps this one, and perhaps a few more. Call Flush first.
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
  // Both kinds of shapes, for callers that ask in every step.
  template <class Call>
  void VisitAll(ColliderShape& asker, const Vec3& from, const Vec3& to, Call&& call) {
    Neighbourhood& near = asker.near;
    if (near.version != staticsVersion || near.low.x > from.x || near.low.y > from.y ||
        near.low.z > from.z || near.high.x < to.x || near.high.y < to.y || near.high.z < to.z)
      LookAround(near, from, to);
    // By index: the call may change the world, and this list with it.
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
  // Visits the shapes along a ray, which the call may shorten on the way.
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
