/*
 * Pools clones of any template, with one ObjectPool for each template id. Get takes an object,
 * records it together with its pool and then tells its receivers; Release finds that record,
 * removes it, tells the receivers and hands the object back. The record decides where an object
 * goes, so callers need not name the template when they return it.
 */
#include "base/core/pool/pool_prefab_shared.h"

#include <memory>
#include <stdexcept>
#include <unordered_map>

#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "engine/scene/scenes.h"

namespace Game {
namespace {

constexpr int kMostWaiting = 10000;

struct TakenObject {
  Ref<SceneObject> object;
  // Shared ownership lets an object go back to its own pool even after ClearPool has dropped that
  // pool from byPrefab.
  std::shared_ptr<PoolPrefabShared::Pool> pool;
};

struct SharedPools {
  std::unordered_map<uint32_t, std::shared_ptr<PoolPrefabShared::Pool>> byPrefab;
  std::unordered_map<uint32_t, TakenObject> taken;  // by object
};
RunStatic<SharedPools> s_sharedPools;

// Forgets objects that have ended without being returned, as effects do.
const StartHook s_forgetsTheDead(StartMoment::AfterFirstScene, [] {
  Scenes::Unloaded().Add(nullptr, [](Ref<Scene>) {
    // Release removes entries too, but it is not called for these objects, so their entries would
    // pile up.
    std::erase_if(s_sharedPools->taken, [](const auto& entry) { return !entry.second.object; });
  });
});

void TellReceivers(const Ref<SceneObject>& object, void (IPoolCallbackReceiver::*call)()) {
  // One receiver may destroy another, so each is tested right before its call.
  for (const auto& receiver : object->GetAllInChildren<IPoolCallbackReceiver>())
    if (receiver) ((*receiver).*call)();
}

std::shared_ptr<PoolPrefabShared::Pool>& SharedPoolFor(const Ref<SceneObject>& prefab) {
  if (!prefab) throw std::invalid_argument("prefab");
  // operator[] adds an empty pointer for a new template, which is filled below. The pool's
  // function keeps its own copy of the prefab reference.
  auto& pool = s_sharedPools->byPrefab[prefab.Id()];
  if (!pool)
    pool =
        std::make_shared<PoolPrefabShared::Pool>([prefab] { return Clone(prefab); }, kMostWaiting);
  return pool;
}

}  // namespace

Ref<SceneObject> PoolPrefabShared::Get(const Ref<SceneObject>& prefab) {
  std::shared_ptr<Pool> pool = SharedPoolFor(prefab);
  Ref<SceneObject> object = pool->Get();
  // Recorded before the receivers are told, so that one of them can already release the object in
  // OnGet.
  s_sharedPools->taken[object.Id()] = {object, pool};
  TellReceivers(object, &IPoolCallbackReceiver::OnGet);
  return object;
}

Ref<SceneObject> PoolPrefabShared::Get(const Ref<SceneObject>& prefab, Transform* parent) {
  // OnGet has run by the time the parent is set, so receivers cannot rely on the new parent or
  // position there.
  Ref<SceneObject> object = Get(prefab);
  object->GetTransform().SetParent(parent);
  return object;
}

Ref<SceneObject> PoolPrefabShared::Get(const Ref<SceneObject>& prefab, const Vec3& position,
                                       const Quat& rotation, Transform* parent) {
  Ref<SceneObject> object = Get(prefab, parent);
  object->GetTransform().SetPositionAndRotation(position, rotation);
  return object;
}

void PoolPrefabShared::Release(const Ref<SceneObject>& instance) {
  if (!instance) throw std::invalid_argument("instance");
  auto found = s_sharedPools->taken.find(instance.Id());
  if (found == s_sharedPools->taken.end()) return;
  // Pool and entry are taken out before the callbacks, so a second release from OnRelease finds
  // nothing and returns.
  std::shared_ptr<Pool> pool = std::move(found->second.pool);
  s_sharedPools->taken.erase(found);
  TellReceivers(instance, &IPoolCallbackReceiver::OnRelease);  // inactive ones are not found
  pool->Release(instance);
}

void PoolPrefabShared::Prewarm(const Ref<SceneObject>& prefab, int count) {
  SharedPoolFor(prefab)->Prewarm(count);
}

PoolPrefabShared::Pool& PoolPrefabShared::GetOrCreatePool(const Ref<SceneObject>& prefab) {
  return *SharedPoolFor(prefab);
}

PoolPrefabShared::Pool* PoolPrefabShared::GetPool(const Ref<SceneObject>& prefab) {
  // Looks without creating: a template not used so far gives null.
  auto found = s_sharedPools->byPrefab.find(prefab.Id());
  return found == s_sharedPools->byPrefab.end() ? nullptr : found->second.get();
}

void PoolPrefabShared::ClearPool(const Ref<SceneObject>& prefab) {
  auto found = s_sharedPools->byPrefab.find(prefab.Id());
  if (found == s_sharedPools->byPrefab.end()) return;
  found->second->Clear();
  // The next Get makes a new pool, while objects still in use return to the old one.
  s_sharedPools->byPrefab.erase(found);
}

}  // namespace Game
