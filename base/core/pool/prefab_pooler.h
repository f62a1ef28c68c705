#pragma once

#include "base/core/pool/object_pool.h"

namespace Game {

// One pool for each template. These pools end with the scene.
class PrefabPooler {
 public:
  static void Warmup(const Ref<SceneObject>& prefab, int count, int mostWaiting = 200);
  static Ref<SceneObject> Get(const Ref<SceneObject>& prefab, int mostWaiting = 200);
  template <class T>
  static Ref<T> Get(const Ref<SceneObject>& prefab, int mostWaiting = 200) {
    return Get(prefab, mostWaiting)->template Get<T>();
  }
  // Without a pool the object is destroyed.
  static void Release(const Ref<SceneObject>& prefab, const Ref<SceneObject>& object);
  template <std::derived_from<Component> T>
  static void Release(const Ref<SceneObject>& prefab, const Ref<T>& component) {
    if (component) Release(prefab, Ref<SceneObject>(&component->Owner()));
  }
  static void DestroyPool(const Ref<SceneObject>& prefab);
};

}  // namespace Game
