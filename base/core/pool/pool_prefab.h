#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "base/core/components/mono_cached.h"
#include "base/core/components/mono_singleton.h"
#include "base/core/pool/object_pool.h"
#include "engine/core/asset.h"
#include "engine/core/task.h"

namespace Parlex {

// Describes one global pool: its template, and how many objects it holds.
class PoolPrefabConfig : public Asset {
 public:
  const Ref<SceneObject>& Prefab() const { return _prefab; }
  bool PersistAcrossScenes() const { return _persistAcrossScenes; }
  bool DeactiveOnRelease() const { return _deactiveOnRelease; }
  int PoolPrewarm() const { return _poolPrewarm; }
  int PoolCapacityMax() const { return _poolCapacityMax; }

  void Describe(Fields& fields) override;

 private:
  Ref<SceneObject> _prefab;           // a template with a PoolPrefabItem on its root
  bool _persistAcrossScenes = false;  // else a scene change empties the pool
  bool _deactiveOnRelease = true;     // else it waits active, far away
  int _poolPrewarm = 0;
  int _poolCapacity = 10;
  int _poolCapacityMax = 1000;  // the most objects that may wait
};

// For components on the root of a pooled object that must finish something before it goes back.
class IPoolRelease {
 public:
  virtual ~IPoolRelease() = default;
  virtual void TaskBeforeRelease() = 0;
};
class IPoolReleaseAync {
 public:
  virtual ~IPoolReleaseAync() = default;
  virtual Task<> TaskBeforeRelease() = 0;
};

// Belongs on the root of every pooled object.
class PoolPrefabItem : public MonoCachedOpt {
 public:
  const Shared<PoolPrefabConfig>& Config() const { return _config; }  // the pool it goes back to
  void SetConfig(Shared<PoolPrefabConfig> config) { _config = std::move(config); }
  bool HasReleaseHooks() const { return _hasReleaseHooks; }

  void Describe(Fields& fields) override { fields("_config", _config); }
  void OnCreate() override;
  void OnDestroy() override;

 private:
  friend class PoolPrefabGlobal;
  enum class Stage { Loose, Waiting, Taken, Pending };

  Shared<PoolPrefabConfig> _config;
  Stage _stage = Stage::Loose;
  bool _hasReleaseHooks = false;
};

// The pool of one configuration.
class PoolPrefab {
 public:
  explicit PoolPrefab(Shared<PoolPrefabConfig> config);  // throws without a template
  PoolPrefab(const PoolPrefab&) = delete;
  PoolPrefab& operator=(const PoolPrefab&) = delete;

  const Shared<PoolPrefabConfig>& Config() const { return _config; }
  Ref<PoolPrefabItem> Get();
  void Release(const Ref<PoolPrefabItem>& item) { _pool.Release(item); }
  void Clear() { _pool.Clear(); }
  int WaitingCount() const { return _pool.WaitingCount(); }

 private:
  Ref<PoolPrefabItem> Create() const;
  void Prewarm();

  Shared<PoolPrefabConfig> _config;
  ObjectPool<PoolPrefabItem> _pool;
};

// Keeps waiting objects below one holder for each pool.
class Pooler : public MonoSingleton<Pooler> {
 public:
  bool PersistAcrossScenes() const override { return true; }

  static void Attach(PoolPrefabItem& item);
  static void Release(const PoolPrefabConfig& config);  // ends the holder with all below it

 private:
  std::unordered_map<uint32_t, Ref<SceneObject>> _attachers;  // by configuration
};

// Reuses short-lived objects instead of making new ones. Objects still in use when the scene
// changes go back by themselves.
//   Ref<PoolPrefabItem> hit = PoolPrefabGlobal::Get(Factory_Pool::FxHit());
//   PoolPrefabGlobal::Release(Factory_Pool::FxHit(), &hit->Owner());
class PoolPrefabGlobal {
 public:
  static void Init(const std::vector<Shared<PoolPrefabConfig>>& configs);  // makes their pools

  // Returns none without a configuration, or when its template cannot be pooled.
  static Ref<PoolPrefabItem> Get(const Shared<PoolPrefabConfig>& config);
  template <class T>
  static Ref<T> Get(const Shared<PoolPrefabConfig>& config) {
    Ref<PoolPrefabItem> item = Get(config);
    return item ? item->GetCached<T>() : Ref<T>();
  }

  // An object always goes back to the pool that made it. Releasing it a second time does nothing.
  static void Release(const Shared<PoolPrefabConfig>& config, const Ref<SceneObject>& object);
  static void Release(const Shared<PoolPrefabConfig>& config, const Ref<Component>& component);

  static PoolPrefab& GetPool(const Shared<PoolPrefabConfig>& config);
  static void DestroyPools(const std::vector<Shared<PoolPrefabConfig>>& configs);
  static int ActiveCount();  // handed out and not yet returned
  static bool IsReleased(const Ref<PoolPrefabItem>& item);
  static bool IsPending(const Ref<PoolPrefabItem>& item);  // its release hooks have not ended

  static void MarkAsReleased(const Ref<PoolPrefabItem>& item);  // its release hooks have ended
  static void NotifyDestroyed(const PoolPrefabItem& item);
  static void Clean();  // between two scenes
};

}  // namespace Parlex
