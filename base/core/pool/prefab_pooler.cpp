/*
 * Keeps object pools in one map, keyed by the template's Id. Warmup and Get go through PoolFor,
 * which makes a missing pool; Release and DestroyPool only look one up. A change of the active
 * scene clears the pools and empties the map, so the next Get begins with a new pool.
 */
#include "base/core/pool/prefab_pooler.h"

#include <unordered_map>

#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "engine/scene/scenes.h"

namespace Game {
namespace {

using Pool = Parlex::ObjectPool<SceneObject>;
RunStatic<std::unordered_map<uint32_t, Pool>> s_poolsOfScene;  // by template

const StartHook s_endsWithScene(StartMoment::BeforeFirstScene, [] {
  Scenes::ActiveChanged().Add(nullptr, [](Ref<Scene>, Ref<Scene>) {
    for (auto& [id, pool] : *s_poolsOfScene) pool.Clear();
    s_poolsOfScene->clear();
  });
});

Pool& PoolFor(const Ref<SceneObject>& prefab, int mostWaiting) {
  // The function holds its own reference to the template, because the pool outlives this call.
  auto create = [prefab] { return Clone(prefab); };
  // An existing pool is left as it is, so mostWaiting counts only in the call that makes the pool:
  // after a Get with 50, a Warmup with 200 changes nothing about it.
  return s_poolsOfScene->try_emplace(prefab.Id(), create, mostWaiting).first->second;
}

}  // namespace

void PrefabPooler::Warmup(const Ref<SceneObject>& prefab, int count, int mostWaiting) {
  PoolFor(prefab, mostWaiting).Prewarm(count);
}

Ref<SceneObject> PrefabPooler::Get(const Ref<SceneObject>& prefab, int mostWaiting) {
  return PoolFor(prefab, mostWaiting).Get();
}

void PrefabPooler::Release(const Ref<SceneObject>& prefab, const Ref<SceneObject>& object) {
  auto found = s_poolsOfScene->find(prefab.Id());
  if (found == s_poolsOfScene->end())
    Destroy(object);
  else
    found->second.Release(object);
}

void PrefabPooler::DestroyPool(const Ref<SceneObject>& prefab) {
  auto found = s_poolsOfScene->find(prefab.Id());
  if (found == s_poolsOfScene->end()) return;
  found->second.Clear();
  s_poolsOfScene->erase(found);
}

}  // namespace Game
