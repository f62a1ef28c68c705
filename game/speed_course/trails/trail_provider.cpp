/*
 * Finds the trail objects that already sit on a character and switches them on and off, without
 * creating or destroying them.
 */
#include "game/speed_course/trails/trail_provider.h"

#include "engine/core/type_registry.h"
#include "engine/render/particle_system.h"
#include "engine/render/trail_renderer.h"

namespace Game {

REGISTER_TYPE(Trail_Provider, "Game.Trail_Provider", Component);

bool Trail_Provider::TryGetVisual(const Shared<ZTL_Trail_Asset>& trail,
                                  Ref<SceneObject>& visual) const {
  auto slot = trail ? _slots.find(trail->Name()) : _slots.end();
  visual = slot == _slots.end() ? nullptr : slot->second;
  // True means that the name is listed, even if its slot is empty. WornTrail::Show then creates
  // nothing from the prefab.
  return slot != _slots.end();
}

void Trail_Provider::Activate(const Ref<SceneObject>& visual) {
  // The object was merely hidden since it was last worn, so old traces have to go when it returns.
  if (visual) visual->SetActive(true);
  Clear(visual);
}

void Trail_Provider::Clear(const Ref<SceneObject>& visual) {
  if (!visual) return;
  for (const Ref<TrailRenderer>& trail : visual->GetAllInChildren<TrailRenderer>(true))
    trail->Clear();
  for (const Ref<ParticleSystem>& particles : visual->GetAllInChildren<ParticleSystem>(true))
    particles->Clear();
}

void Trail_Provider::Deactivate(const Ref<SceneObject>& visual) {
  if (visual) visual->SetActive(false);
}

}  // namespace Game
