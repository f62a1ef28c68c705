#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/physics/collider.h"

namespace Game {

// The area of the timed event: where its NPCs walk, and where explosions can kill.
class ZTL_MinigameEvent_Zone : public MonoCached {
 public:
  static Ref<ZTL_MinigameEvent_Zone> Instance();
  // A place to walk to: in the zone, or without a zone near the given place.
  static Vec3 RandomPlace(const Vec3& near);

  const ::Bounds& Bounds() const { return _bounds; }
  bool IsInsideBounds(const Vec3& point) const { return _bounds.Contains(point); }
  Vec3 ClampToBounds(const Vec3& point) const { return _bounds.ClosestPoint(point); }
  Vec3 GetRandomPointOnNavMesh() const;
  void RebuildBounds();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  Ref<BoxCollider> _boxZone;  // else 10 m around its object
  float _navMeshSampleRadius = 5;
  ::Bounds _bounds;
};

// The world box of a collider, or without one 10 m around a place.
Bounds WorldBox(const Ref<BoxCollider>& box, const Vec3& otherwise);
Vec3 RandomPointIn(const Bounds& box);  // at half its height

}  // namespace Game
