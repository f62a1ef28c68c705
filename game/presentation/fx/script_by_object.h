#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace Game {

// Finds the scripts of a scene object, for code that only has the object, such as the particles
// that hit a character.
//   if (Ref<Fx_Owner> owner = ScriptByObject::GetScript<Fx_Owner>(particles)) ...
class ScriptByObject {
 public:
  using Change = Event<Ref<SceneObject>, Ref<Component>>;

  // Registering a script for the same object again does not add it twice. Missing ones are ignored.
  static void Register(const Ref<SceneObject>& owner, const Ref<Component>& script);
  static void Unregister(const Ref<SceneObject>& owner, const Ref<Component>& script);
  static void ClearFor(const Ref<SceneObject>& owner);

  // In the order of registration; destroyed ones are skipped.
  template <class T>
  static std::vector<Ref<T>> GetScripts(const Ref<SceneObject>& owner) {
    std::vector<Ref<T>> found;
    for (const Ref<Component>& script : ScriptsOf(owner))
      if (Ref<T> wanted = script.template As<T>()) found.push_back(wanted);
    return found;
  }
  template <class T>
  static Ref<T> GetScript(const Ref<SceneObject>& owner) {
    std::vector<Ref<T>> found = GetScripts<T>(owner);
    return found.empty() ? Ref<T>() : found.front();
  }

  // Raised at every call, also when nothing has changed. For the main thread.
  static Change& ScriptRegistered();
  static Change& ScriptUnregistered();

 private:
  static std::vector<Ref<Component>> ScriptsOf(const Ref<SceneObject>& owner);
};

}  // namespace Game
