#pragma once

#include "base/core/pool/object_pool.h"

namespace Game {

// For components anywhere on a pooled object that want to know when it is taken and returned.
class IPoolCallbackReceiver {
 public:
  virtual ~IPoolCallbackReceiver() = default;
  virtual void OnGet() = 0;
  virtual void OnRelease() = 0;
};

// A pool for each template, made at its first use. It outlives scenes.
class PoolPrefabShared {
 public:
  using Pool = Parlex::ObjectPool<SceneObject>;

  // Throws if the template is missing.
  static Ref<SceneObject> Get(const Ref<SceneObject>& prefab);
  static Ref<SceneObject> Get(const Ref<SceneObject>& prefab, Transform* parent);
  static Ref<SceneObject> Get(const Ref<SceneObject>& prefab, const Vec3& position,
                              const Quat& rotation, Transform* parent = nullptr);
  template <class T>
  static Ref<T> Get(const Ref<SceneObject>& prefab) {
    return Get(prefab)->template Get<T>();
  }

  // Ignores what was not taken here; throws for none.
  static void Release(const Ref<SceneObject>& instance);

  static void Prewarm(const Ref<SceneObject>& prefab, int count);
  static Pool& GetOrCreatePool(const Ref<SceneObject>& prefab);
  static Pool* GetPool(const Ref<SceneObject>& prefab);
  static void ClearPool(const Ref<SceneObject>& prefab);
};

}  // namespace Game
