/*
 * Keeps, for each collider id, the behaviours registered for it in the order of registering.
 * Lookups walk that list directly, so the earliest match comes first. Entries leave through
 * Unregister or all together when any scene is unloaded.
 */
#include "base/core/optimize/script_lookup.h"

#include <algorithm>
#include <unordered_map>

#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "engine/scene/scenes.h"

namespace Parlex {
namespace {

RunStatic<std::unordered_map<uint32_t, std::vector<Ref<Component>>>> s_behaviours;  // by collider

// Subscribed before the first scene, so that no unload is missed.
const StartHook hook(StartMoment::BeforeFirstScene, [] {
  Scenes::Unloaded().Add(nullptr, [](Ref<Scene>) { OptScriptLookup::Clear(); });
});

}  // namespace

void OptScriptLookup::Register(const Ref<Component>& behaviour, const Ref<Collider>& collider) {
  if (!behaviour || !collider) return;
  std::vector<Ref<Component>>& behaviours = (*s_behaviours)[collider.Id()];
  // A linear search instead of a set, because the order of registering decides what TryFindFirst
  // returns.
  if (std::ranges::find(behaviours, behaviour) == behaviours.end()) behaviours.push_back(behaviour);
}

void OptScriptLookup::Register(const Ref<Component>& behaviour,
                               const std::vector<Ref<Collider>>& colliders) {
  for (const Ref<Collider>& collider : colliders) Register(behaviour, collider);
}

void OptScriptLookup::Unregister(const Ref<Component>& behaviour, const Ref<Collider>& collider) {
  auto found = s_behaviours->find(collider.Id());
  if (found == s_behaviours->end()) return;
  std::erase(found->second, behaviour);
  // Invalidates a reference that TryGetRaw gave for this collider.
  if (found->second.empty()) s_behaviours->erase(found);
}

void OptScriptLookup::Unregister(const Ref<Component>& behaviour,
                                 const std::vector<Ref<Collider>>& colliders) {
  for (const Ref<Collider>& collider : colliders) Unregister(behaviour, collider);
}

// The result refers into the map: don't register, unregister or clear while walking it.
const std::vector<Ref<Component>>& OptScriptLookup::TryGetRaw(const Ref<Collider>& collider) {
  // Shared by all misses and never deleted, so the reference stays valid even during shutdown.
  static const std::vector<Ref<Component>>& nobody = *new std::vector<Ref<Component>>;
  auto found = s_behaviours->find(collider.Id());
  return found == s_behaviours->end() ? nobody : found->second;
}

void OptScriptLookup::Clear() { s_behaviours->clear(); }

}  // namespace Parlex
