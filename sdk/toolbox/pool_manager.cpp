/*
 * Lends out copies of objects instead of making and destroying them each time. OnStart fills an
 * idle list for each pair of group and object id; Activate moves a copy from there to the
 * activated list, and Deactivate moves it back. An idle copy is switched off, and this is also how
 * a free one is recognised.
 */
#include "sdk/toolbox/pool_manager.h"

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"

namespace WelkorCommon {

REGISTER_TYPE(PoolManager, "WelkorCommon.PoolManager", Component);

static RunStatic<Ref<PoolManager>> s_pools;

void PoolObject::Describe(Fields& fields) {
  fields("id", id);
  fields("ob", ob);
  fields("amount", amount);
}

void PoolGroup::Describe(Fields& fields) {
  fields("name", name);
  fields("id", id);
  fields("listPoolObject", listPoolObject);
}

Ref<PoolManager> PoolManager::Instance() { return *s_pools; }

void PoolManager::OnCreate() {
  *s_pools = this;
  // The copies are made as children of this object, so they outlive the scenes together with it.
  Owner().SurviveSceneChanges();
}

void PoolManager::OnStart() {
  for (const PoolGroup& group : _listPoolGroup)
    for (const PoolObject& object : group.listPoolObject)
      for (int i = 0; i < object.amount; ++i) {
        // The entry is created inside the loop over the amount, which is why a kind with amount 0
        // stays unknown to Activate.
        Kind& kind = _kinds[{group.id, object.id}];
        kind.original = object.ob;
        Make(kind);
      }
}

void PoolManager::Make(Kind& kind) {
  ClonePlace farAway{
      .parent = &GetTransform(), .position = Vec3(1000), .rotation = Quat(1, 0, 0, 0)};
  Ref<SceneObject> made = Clone(kind.original, farAway);
  made->SetActive(false);
  kind.idle.push_back(made);
}

Ref<SceneObject> PoolManager::Activate(int groupId, int id) {
  auto found = _kinds.find({groupId, id});
  if (found == _kinds.end()) return {};
  Kind& kind = found->second;
  // References whose object is gone, and copies that were switched on from elsewhere, are passed
  // over.
  auto isFree = [](const Ref<SceneObject>& object) { return object && !object->ActiveSelf(); };
  // The pool grows when it runs dry: with an amount of 2, a third Activate makes a third copy. The
  // search below then finds that one.
  if (std::ranges::none_of(kind.idle, isFree)) Make(kind);
  auto free = std::ranges::find_if(kind.idle, isFree);
  Ref<SceneObject> object = *free;
  kind.idle.erase(free);
  kind.activated.push_back(object);
  object->SetActive(true);
  return object;
}

// Takes the same two numbers that Activate was given; with others the copy would land in the idle
// list of another kind.
void PoolManager::Deactivate(int groupId, int id, const Ref<SceneObject>& object) {
  auto found = _kinds.find({groupId, id});
  if (found == _kinds.end() || !object) return;
  object->SetActive(false);
  std::erase(found->second.activated, object);
  // A copy handed back twice must not stand in the list twice, or it could be lent out again while
  // in use.
  if (std::ranges::find(found->second.idle, object) == found->second.idle.end())
    found->second.idle.push_back(object);
}

}  // namespace WelkorCommon
