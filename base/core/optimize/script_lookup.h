#pragma once

#include <vector>

#include "engine/physics/collider.h"

namespace Parlex {

// Maps colliders to the behaviours that react to them, whatever their class. Everything is
// forgotten when a scene is unloaded; survivors register again at their next enable.
class OptScriptLookup {
 public:
  static void Register(const Ref<Component>& behaviour, const Ref<Collider>& collider);
  static void Register(const Ref<Component>& behaviour,
                       const std::vector<Ref<Collider>>& colliders);
  static void Unregister(const Ref<Component>& behaviour, const Ref<Collider>& collider);
  static void Unregister(const Ref<Component>& behaviour,
                         const std::vector<Ref<Collider>>& colliders);

  // The first one registered that is a T.
  template <class T>
  static Ref<T> TryFindFirst(const Ref<Collider>& collider) {
    for (const Ref<Component>& behaviour : TryGetRaw(collider))
      if (Ref<T> found = behaviour.As<T>()) return found;
    return {};
  }
  template <class T>
  static std::vector<Ref<T>> TryGetAll(const Ref<Collider>& collider) {
    std::vector<Ref<T>> all;
    for (const Ref<Component>& behaviour : TryGetRaw(collider))
      if (Ref<T> found = behaviour.As<T>()) all.push_back(found);
    return all;
  }
  static const std::vector<Ref<Component>>& TryGetRaw(const Ref<Collider>& collider);

  static void Clear();
};

}  // namespace Parlex
