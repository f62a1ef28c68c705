/*
 * Caches one world box for the timed event and picks random places in it for NPCs to walk to. The
 * zone registers itself in a static slot on creation, so RandomPlace can be called without holding
 * a zone. The box is measured in OnCreate; if the collider or object moves later, RebuildBounds
 * has to be called again.
 */
#include "game/speed_course/timed_event/event_zone.h"

#include "engine/core/random.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/navigation/navigation_mesh.h"

namespace Game {

REGISTER_TYPE(ZTL_MinigameEvent_Zone, "Game.ZTL_MinigameEvent_Zone", MonoCached);

static RunStatic<Ref<ZTL_MinigameEvent_Zone>> s_instance;

Ref<ZTL_MinigameEvent_Zone> ZTL_MinigameEvent_Zone::Instance() { return *s_instance; }

void ZTL_MinigameEvent_Zone::Describe(Fields& fields) {
  fields("_boxZone", _boxZone);
  fields("_navMeshSampleRadius", _navMeshSampleRadius);
}

void ZTL_MinigameEvent_Zone::OnCreate() {
  *s_instance = this;
  RebuildBounds();
}

void ZTL_MinigameEvent_Zone::OnDestroy() {
  // Another zone may have taken the slot since, so this one clears it only while it still holds
  // it.
  if (*s_instance == this) *s_instance = nullptr;
}

void ZTL_MinigameEvent_Zone::RebuildBounds() {
  _bounds = WorldBox(_boxZone, GetTransform().Position());
}

Vec3 ZTL_MinigameEvent_Zone::GetRandomPointOnNavMesh() const {
  constexpr int kTries = 10;
  Ref<NavigationMesh> ground = NavigationMesh::Current();
  if (!ground) return _bounds.center;
  // A random point may have no mesh within the sample radius, so up to ten are tried before
  // settling for the centre.
  for (int i = 0; i < kTries; ++i) {
    const Vec3 point = RandomPointIn(_bounds);
    if (std::optional<Vec3> found = ground->Nearest(point, _navMeshSampleRadius)) return *found;
  }
  return ground->Nearest(_bounds.center, _navMeshSampleRadius).value_or(_bounds.center);
}

Vec3 ZTL_MinigameEvent_Zone::RandomPlace(const Vec3& near) {
  if (Instance()) return Instance()->GetRandomPointOnNavMesh();
  return RandomPointIn({near, {5, 0, 5}});
}

Bounds WorldBox(const Ref<BoxCollider>& box, const Vec3& otherwise) {
  return box ? box->WorldBounds() : Bounds{otherwise, {5, 5, 5}};
}

Vec3 RandomPointIn(const Bounds& box) {
  const Vec3 low = box.Min(), high = box.Max();
  return {Random::Global().Range(low.x, high.x), box.center.y,
          Random::Global().Range(low.z, high.z)};
}

}  // namespace Game
