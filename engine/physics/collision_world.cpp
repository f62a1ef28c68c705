/*
 * Keeps the enabled collider shapes sorted for searching: static ones in a Bullet tree, carried
 * ones in a dense list with matching boxes. Changes only mark a shape dirty; RefreshDirty later
 * refreshes the marked ones and moves them between the two. So a search sees a change only after
 * that has run. The version of the statics tells each Neighbourhood when its stored list is out of
 * date.
 */
#include "engine/physics/collision_world.h"

#include "engine/core/run_static.h"
#include "engine/physics/bullet_maths.h"

static RunStatic<CollisionWorld> s_world;

CollisionWorld& CollisionWorld::Get() { return *s_world; }

void CollisionWorld::Add(ColliderShape& shape) {
  if (shape.isInWorld) return;
  shape.isInWorld = true;
  // Nothing watched the transform while the shape was outside, so its pose, measures and carrier
  // are all read anew.
  shape.carrierIsStale = shape.isChanged = true;
  shape.object.GetTransform().AddWatch(shape);
  MarkDirty(shape);
}

void CollisionWorld::Remove(ColliderShape& shape) {
  if (!shape.isInWorld) return;
  shape.isInWorld = false;
  shape.object.GetTransform().RemoveWatch(shape);
  // Blanked instead of erased, so that the places other shapes remember in the list stay right.
  if (shape.isDirty) _dirty[shape.placeInDirty] = nullptr;
  shape.isDirty = false;
  Leave(shape);
}

void CollisionWorld::MarkDirty(ColliderShape& shape) {
  if (shape.isDirty || !shape.isInWorld) return;
  shape.isDirty = true;
  shape.placeInDirty = _dirty.size();
  _dirty.push_back(&shape);
}

void CollisionWorld::CarriersChanged(SceneObject& top) {
  for (const Ref<Collider>& collider : top.GetAllInChildren<Collider>(true)) {
    ColliderShape* shape = collider->Shape();
    // A collider without a shape needs no mark, since a new shape starts out stale.
    if (!shape) continue;
    shape->carrierIsStale = true;
    MarkDirty(*shape);
  }
}

void CollisionWorld::Leave(ColliderShape& shape) {
  if (shape.place == ColliderShape::Place::Static) {
    _statics.remove(shape.leaf);
    ++staticsVersion;
  } else if (shape.place == ColliderShape::Place::Carried) {
    // The last shape fills the gap, which keeps the list dense: when place 1 of 0 to 4 leaves, the
    // shape at 4 moves to 1, in both the list and the boxes.
    ColliderShape& last = *carriedShapes.back();
    _boxes.Clear(last.placeInCarried);
    if (&last != &shape) {
      last.placeInCarried = shape.placeInCarried;
      carriedShapes[shape.placeInCarried] = &last;
      _boxes.Set(last.placeInCarried, last.low, last.high);
    }
    carriedShapes.pop_back();
  }
  shape.place = ColliderShape::Place::Nowhere;
}

void CollisionWorld::Enter(ColliderShape& shape, ColliderShape::Place place) {
  shape.place = place;
  if (place == ColliderShape::Place::Static) {
    btDbvtVolume volume = btDbvtVolume::FromMM(ToBullet(shape.low), ToBullet(shape.high));
    shape.leaf = _statics.insert(volume, &shape);
    ++staticsVersion;
    ++_insertedSinceBalance;
  } else if (place == ColliderShape::Place::Carried) {
    shape.placeInCarried = carriedShapes.size();
    carriedShapes.push_back(&shape);
    _boxes.Set(shape.placeInCarried, shape.low, shape.high);
    shape.stepStart = shape.Center();
  }
}

void CollisionWorld::LookAround(Neighbourhood& near, const Vec3& from, const Vec3& to) const {
  // Where things change all the time a wide search would be wasted. Elsewhere the search reaches
  // ahead as far as the shape has moved since the last one.
  Vec3 middle = (from + to) * 0.5f, ahead(0);
  float room = 0.2f;
  if (near.version == staticsVersion) {
    room = 0.6f;
    // After 1 m of movement the box reaches 1.5 m further that way, and never more than 4 m.
    ahead = ClampLength((middle - near.middle) * 1.5f, 4);
  }
  near.version = staticsVersion;
  near.middle = middle;
  near.low = glm::min(from, from + ahead) - room;
  near.high = glm::max(to, to + ahead) + room;
  near.statics.clear();
  VisitStatics(near.low, near.high, [&](ColliderShape& shape) {
    if (shape.Overlaps(near.low, near.high))
      near.statics.push_back({shape.low, shape.high, &shape});
  });
}

void CollisionWorld::RefreshDirty() {
  // A refresh may mark others, which then join this round.
  for (size_t i = 0; i < _dirty.size(); ++i) {
    if (!_dirty[i]) continue;
    ColliderShape& shape = *_dirty[i];
    // Cleared before the refresh, so that a mark made during it queues the shape again.
    shape.isDirty = false;
    bool isMoved = shape.Refresh();
    auto wanted = shape.kind == ColliderShape::Kind::None ? ColliderShape::Place::Nowhere
                  : shape.carrier                         ? ColliderShape::Place::Carried
                                                          : ColliderShape::Place::Static;
    if (wanted != shape.place) {
      Leave(shape);
      Enter(shape, wanted);
    } else if (isMoved && wanted == ColliderShape::Place::Carried) {
      _boxes.Set(shape.placeInCarried, shape.low, shape.high);
    } else if (isMoved && wanted == ColliderShape::Place::Static) {
      btDbvtVolume volume = btDbvtVolume::FromMM(ToBullet(shape.low), ToBullet(shape.high));
      _statics.update(shape.leaf, volume);
      // Even a static shape that just moved makes the stored neighbourhoods invalid, since they
      // hold copies of its bounds.
      ++staticsVersion;
    }
  }
  _dirty.clear();
  // Inserting one by one lets the tree degrade. With 100 leaves it is rebuilt after 115
  // insertions, so the cost stays in proportion to its size.
  if (_insertedSinceBalance > 64 + _statics.m_leaves / 2) {
    _statics.optimizeTopDown(4);
    _insertedSinceBalance = 0;
  }
}
