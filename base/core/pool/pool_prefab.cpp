/*
 * Hands out clones of a configuration's template and takes them back for reuse. PoolPrefabGlobal
 * finds or makes the pool of a configuration and records objects in use in s_pools, by object id,
 * until they are released or destroyed. Get makes an item Taken, Release makes it Pending, and
 * MarkAsReleased makes it Waiting and puts it into its pool. Items with release hooks pass through
 * PoolReleaseScheduler between the last two steps. At a scene change Clean completes queued
 * returns, empties the pools that do not persist and calls back objects still in use.
 */
#include "base/core/pool/pool_prefab.h"

#include <map>
#include <stdexcept>

#include "base/core/pool/pool_release_scheduler.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"

namespace Parlex {

REGISTER_TYPE(PoolPrefabConfig, "Parlex.PoolPrefabConfig", Asset);
REGISTER_TYPE(PoolPrefabItem, "Parlex.PoolPrefabItem", Component);
REGISTER_TYPE(Pooler, "Parlex.Pooler", MonoBase);

namespace {

constexpr Vec3 kFarAway{99999, -99999, 99999};

struct PrefabPools {
  std::map<uint32_t, std::unique_ptr<PoolPrefab>> pools;  // by configuration
  std::map<uint32_t, Ref<PoolPrefabItem>> taken;          // by object
};
RunStatic<PrefabPools> s_pools;

// Before the new scene wakes, whose objects may take some at once.
const StartHook s_cleansBetweenScenes(StartMoment::AfterFirstScene, [] {
  Scenes::Unloaded().Add(nullptr, [](Ref<Scene>) { PoolPrefabGlobal::Clean(); });
});

// Whether an object is being destroyed together with its parent or scene: then no pool can keep it.
bool IsEnding(const SceneObject& object) {
  // During a teardown the surviving scene is the one whose objects live on, so an object in any
  // other scene counts as ending.
  return object.IsDestroyPending() ||
         (Scenes::IsTearingDown() && object.GetScene() != &Scenes::Surviving());
}

}  // namespace

void PoolPrefabConfig::Describe(Fields& fields) {
  // The strings are the keys used in asset files, so renaming one cuts existing files off from its
  // field.
  fields("_prefab", _prefab);
  fields("_persistAcrossScenes", _persistAcrossScenes);
  fields("_deactiveOnRelease", _deactiveOnRelease);
  fields("_poolPrewarm", _poolPrewarm);
  fields("_poolCapacity", _poolCapacity);
  fields("_poolCapacityMax", _poolCapacityMax);
}

void PoolPrefabItem::OnCreate() {
  // Looked up once. Hooks added later go unnoticed unless the component cache is cleared and this
  // runs again.
  _hasReleaseHooks = GetCachedInterface<IPoolRelease>() || GetCachedInterface<IPoolReleaseAync>();
}

// Without this, an object destroyed while in use would stay in the count of active ones.
void PoolPrefabItem::OnDestroy() { PoolPrefabGlobal::NotifyDestroyed(*this); }

// _config is declared before _pool, so it is ready when the capacity is read. A null one gives 0
// here, just to reach the check in the body, which throws. The callbacks hold this, so the pool
// must stay at one address.
PoolPrefab::PoolPrefab(Shared<PoolPrefabConfig> config)
    : _config(std::move(config)),
      _pool([this] { return Create(); }, _config ? _config->PoolCapacityMax() : 0,
            {.onGet =
                 [this](const Ref<PoolPrefabItem>& item) {
                   // A persisting object stays below its holder even while in use, which carries
                   // it through a scene change. Others become roots, so that they do not depend on
                   // their holder.
                   if (_config->PersistAcrossScenes())
                     Pooler::Attach(*item);
                   else
                     item->GetTransform().SetParent(nullptr);
                   item->Owner().SetActive(true);
                 },
             .onRelease =
                 [this](const Ref<PoolPrefabItem>& item) {
                   if (_config->DeactiveOnRelease())
                     item->Owner().SetActive(false);
                   else
                     item->GetTransform().SetPosition(kFarAway);
                   // Deactivating can run the object's own callbacks, which may destroy it, so the
                   // reference is tested again.
                   if (item) Pooler::Attach(*item);
                 }}) {
  if (!_config || !_config->Prefab())
    throw std::logic_error("PoolPrefab: Config hoặc prefab null! (It has no template.)");
  Prewarm();
}

Ref<PoolPrefabItem> PoolPrefab::Create() const {
  const Ref<SceneObject>& prefab = _config->Prefab();
  // The template is checked before cloning, so one that cannot be pooled leaves no stray object in
  // the scene.
  if (!Application::IsPlaying() || !prefab || !prefab->Get<PoolPrefabItem>()) return {};
  Ref<PoolPrefabItem> item = Clone(prefab)->Get<PoolPrefabItem>();
  if (!item) return {};
  item->SetConfig(_config);
  // New objects start inactive, like returned ones; onGet activates both.
  item->Owner().SetActive(false);
  return item;
}

void PoolPrefab::Prewarm() {
  if (!Application::IsPlaying()) return;
  int target = _config->PoolPrewarm();
  if (target > _config->PoolCapacityMax()) {
    Log::Warning("PoolPrefab: Prewarm (" + std::to_string(target) +
                 ") is greater than max capacity (" + std::to_string(_config->PoolCapacityMax()) +
                 ") for " + _config->Name() + ". Clamp to max capacity.");
    target = _config->PoolCapacityMax();
  }
  // Bounds the loop in case released items do not raise the waiting count. A target of 3 allows 2
  // * 3 + 8 = 14 attempts, of which three are normally enough; a target of 0 makes nothing.
  for (int allowed = std::max(2 * target + 8, 8); WaitingCount() < target; --allowed) {
    if (allowed == 0) {
      Log::Error("PoolPrefab: Prewarm safety break for " + _config->Name() + ". Inactive=" +
                 std::to_string(WaitingCount()) + ", Target=" + std::to_string(target) + ".");
      return;
    }
    Ref<PoolPrefabItem> item = Create();
    if (!item) {
      Log::Error("PoolPrefab: Failed to create pooled item for " + _config->Name() +
                 ". Ensure prefab has PoolPrefabItem component.");
      return;
    }
    // This goes straight to the pool and leaves the stage alone, so a prewarmed item is Loose
    // until its first Get.
    Release(item);
  }
}

Ref<PoolPrefabItem> PoolPrefab::Get() {
  Ref<PoolPrefabItem> item = _pool.Get();
  // Once the game has stopped playing, Create returns none on purpose, so that case is not logged.
  if (!item && Application::IsPlaying())
    Log::Error("PoolPrefab: Get failed for " + _config->Name() + ". Pool returned null item.");
  return item;
}

void Pooler::Attach(PoolPrefabItem& item) {
  Ref<Pooler> pooler = SafeInstance();
  if (!pooler || !item.Config()) return;
  const PoolPrefabConfig& config = *item.Config();
  Ref<SceneObject>& holder = pooler->_attachers[config.Id()];
  // Covers both a new entry, which operator[] leaves empty, and a holder that has been destroyed.
  if (!holder)
    holder = SceneObject::Create(config.Name(),
                                 config.PersistAcrossScenes() ? &pooler->GetTransform() : nullptr);
  item.GetTransform().SetParent(&holder->GetTransform());
}

void Pooler::Release(const PoolPrefabConfig& config) {
  if (Ref<Pooler> pooler = Instance()) {
    Destroy(pooler->_attachers[config.Id()]);
    // With the entry gone, the next Attach for this configuration makes a new holder.
    pooler->_attachers.erase(config.Id());
  }
}

void PoolPrefabGlobal::Init(const std::vector<Shared<PoolPrefabConfig>>& configs) {
  for (const Shared<PoolPrefabConfig>& config : configs) {
    if (!config || !config->Prefab()) continue;
    // Caught inside the loop, so that one failing configuration does not keep the rest from
    // getting their pools.
    try {
      GetPool(config);
    } catch (const std::exception& error) {
      Log::Error("PoolPrefabGlobal: Init failed for config " + config->Name() + ". " +
                 error.what());
    }
  }
}

// The configuration must not be null. Its id is the key, so two configurations with the same
// template have separate pools. The returned reference holds until DestroyPools removes the pool,
// since the map stores pointers.
PoolPrefab& PoolPrefabGlobal::GetPool(const Shared<PoolPrefabConfig>& config) {
  auto found = s_pools->pools.find(config->Id());
  if (found != s_pools->pools.end()) return *found->second;
  auto pool = std::make_unique<PoolPrefab>(config);  // may throw: nothing is kept then
  return *s_pools->pools.emplace(config->Id(), std::move(pool)).first->second;
}

Ref<PoolPrefabItem> PoolPrefabGlobal::Get(const Shared<PoolPrefabConfig>& config) {
  if (!config) return {};
  // Tested here because GetPool would throw for it.
  if (!config->Prefab()) {
    Log::Error("PoolPrefab: Config hoặc prefab null! (It has no template.)");
    return {};
  }
  Ref<PoolPrefabItem> item = GetPool(config).Get();
  if (!item) return {};
  item->_stage = PoolPrefabItem::Stage::Taken;
  s_pools->taken[item->Owner().Id()] = item;
  return item;
}

void PoolPrefabGlobal::Release(const Shared<PoolPrefabConfig>& config,
                               const Ref<SceneObject>& object) {
  if (!config || !object || !Application::IsPlaying() || IsEnding(*object)) return;
  auto found = s_pools->taken.find(object.Id());
  if (found == s_pools->taken.end()) {
    Ref<PoolPrefabItem> item = object->Get<PoolPrefabItem>();
    // An object that is not in use is either on its way back or waiting, and is left alone, or it
    // came from no pool and is at most switched off.
    bool isPooled = item && item->_stage != PoolPrefabItem::Stage::Loose;
    if (!isPooled && config->DeactiveOnRelease()) object->SetActive(false);
    return;
  }
  // Copied before the erase, which ends the entry that found points to.
  Ref<PoolPrefabItem> item = found->second;
  s_pools->taken.erase(found);
  if (item->Config() != config)
    Log::Warning("PoolPrefabGlobal: " + object->Name() + " belongs to " + item->Config()->Name() +
                     ", not to " + config->Name(),
                 object.Get());

  // Set before the deactivation, whose callbacks may release the object again. That inner call
  // finds no taken entry and a stage other than Loose, so it does nothing.
  item->_stage = PoolPrefabItem::Stage::Pending;
  if (item->Config()->DeactiveOnRelease()) object->SetActive(false);
  if (!item) return;
  if (item->HasReleaseHooks())
    PoolReleaseScheduler::Enqueue(item);
  else
    MarkAsReleased(item);
}

void PoolPrefabGlobal::Release(const Shared<PoolPrefabConfig>& config,
                               const Ref<Component>& component) {
  if (component) Release(config, Ref<SceneObject>(&component->Owner()));
}

void PoolPrefabGlobal::MarkAsReleased(const Ref<PoolPrefabItem>& item) {
  // Letting just Pending items through keeps an item from entering its pool twice.
  if (!item || item->_stage != PoolPrefabItem::Stage::Pending) return;
  item->_stage = PoolPrefabItem::Stage::Waiting;
  // If the pool was destroyed while the hooks ran, GetPool makes a new one.
  GetPool(item->Config()).Release(item);
}

void PoolPrefabGlobal::NotifyDestroyed(const PoolPrefabItem& item) {
  s_pools->taken.erase(item.Owner().Id());
}

void PoolPrefabGlobal::DestroyPools(const std::vector<Shared<PoolPrefabConfig>>& configs) {
  for (const Shared<PoolPrefabConfig>& config : configs) {
    auto found = config ? s_pools->pools.find(config->Id()) : s_pools->pools.end();
    // Null, unknown and repeated configurations are skipped. Objects in use are not touched.
    if (found == s_pools->pools.end()) continue;
    found->second->Clear();
    s_pools->pools.erase(found);
  }
}

int PoolPrefabGlobal::ActiveCount() { return static_cast<int>(s_pools->taken.size()); }

bool PoolPrefabGlobal::IsReleased(const Ref<PoolPrefabItem>& item) {
  return item && item->_stage == PoolPrefabItem::Stage::Waiting;
}

bool PoolPrefabGlobal::IsPending(const Ref<PoolPrefabItem>& item) {
  return item && item->_stage == PoolPrefabItem::Stage::Pending;
}

void PoolPrefabGlobal::Clean() {
  // Comes first, so that queued items are back in their pools before those are emptied.
  PoolReleaseScheduler::Clear();
  for (auto& [id, pool] : s_pools->pools) {
    if (pool->Config()->PersistAcrossScenes()) continue;
    pool->Clear();
    Pooler::Release(*pool->Config());
  }
  // Loops over a copy, because Release erases from the original.
  for (const auto& [id, item] : std::map(s_pools->taken))
    if (item && item->IsActiveAndEnabled()) Release(item->Config(), &item->Owner());
}

}  // namespace Parlex
