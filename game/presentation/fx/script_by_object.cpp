/*
 * Keeps a list of components for each scene object, under the object's id. Register and Unregister
 * change the list under s_lock and raise their event after letting go of it, while ClearFor raises
 * its events with the lock held. GetScripts filters a copy of the list by type.
 */
#include "game/presentation/fx/script_by_object.h"

#include <algorithm>
#include <mutex>
#include <unordered_map>

#include "engine/core/run_static.h"

namespace Game {
namespace {

using Scripts = std::vector<Ref<Component>>;
using Lock = std::lock_guard<std::recursive_mutex>;

std::recursive_mutex s_lock;                             // handlers of ClearFor may call in again
RunStatic<std::unordered_map<uint32_t, Scripts>> s_map;  // by scene object
RunStatic<ScriptByObject::Change> s_registered, s_unregistered;

}  // namespace

ScriptByObject::Change& ScriptByObject::ScriptRegistered() { return *s_registered; }
ScriptByObject::Change& ScriptByObject::ScriptUnregistered() { return *s_unregistered; }

void ScriptByObject::Register(const Ref<SceneObject>& owner, const Ref<Component>& script) {
  if (!owner || !script) return;
  {
    Lock lock(s_lock);
    Scripts& scripts = (*s_map)[owner.Id()];
    if (std::ranges::find(scripts, script) == scripts.end()) scripts.push_back(script);
  }
  s_registered->Raise(owner, script);
}

void ScriptByObject::Unregister(const Ref<SceneObject>& owner, const Ref<Component>& script) {
  if (!owner || !script) return;
  {
    Lock lock(s_lock);
    auto found = s_map->find(owner.Id());
    if (found != s_map->end()) {
      std::erase(found->second, script);
      // An object without scripts keeps no entry, so the map doesn't grow with objects that are
      // done.
      if (found->second.empty()) s_map->erase(found);
    }
  }
  s_unregistered->Raise(owner, script);
}

void ScriptByObject::ClearFor(const Ref<SceneObject>& owner) {
  if (!owner) return;
  Lock lock(s_lock);
  auto found = s_map->find(owner.Id());
  if (found == s_map->end()) return;
  // The list is taken out before the events, so a handler that registers or unregisters for this
  // owner can't disturb the loop.
  Scripts scripts = std::move(found->second);
  s_map->erase(found);
  for (const Ref<Component>& script : scripts) s_unregistered->Raise(owner, script);
}

// Returns a copy, so the caller can walk it after the lock is released.
Scripts ScriptByObject::ScriptsOf(const Ref<SceneObject>& owner) {
  if (!owner) return {};
  Lock lock(s_lock);
  auto found = s_map->find(owner.Id());
  return found == s_map->end() ? Scripts() : found->second;
}

}  // namespace Game
