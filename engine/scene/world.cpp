/*
 * Runs the hooks of components from waking to destruction and decides when memory goes. Wake calls
 * OnCreate and then Enable, which queues a first start; RunStarts calls OnStart and puts the
 * component into the tick buckets that RunTicks walks. Destroy runs the ending hooks while the
 * tree is intact, then detaches it and parks it until RunDestructions frees it. The queues,
 * buckets and parked objects are shared through s_world.
 */
#include "engine/scene/world.h"

#include <algorithm>
#include <map>
#include <typeindex>
#include <unordered_map>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scenes.h"

namespace {

// The components of one execution order. Leaving only empties a place, so that a running walk
// is not disturbed.
struct Bucket {
  // A component's _places entry for the tick is its index here, and null marks a place that was
  // left.
  std::vector<Component*> components;
  size_t empty = 0;
};

struct Delayed {
  Ref<Object> thing;
  double due;
};

struct Members {
  std::map<int, Bucket> ticks[World::kTicks];
  // The pointers stay good while hooks add buckets, because a std::map does not move its elements.
  std::vector<std::pair<Bucket*, size_t>> walks[World::kTicks];
  std::vector<Ref<Component>> starts;
  std::vector<Ref<Object>> doomed;
  std::vector<Delayed> delayed;
  // Only the top of each ended tree; Free takes the children along.
  std::vector<SceneObject*> deadObjects;
  std::vector<std::unique_ptr<Component>> deadComponents;
  Ref<SceneObject> only;
};
RunStatic<Members> s_world;

// Which classes have no tick of their own; true for the whole process.
std::unordered_map<std::type_index, unsigned>& TicklessClasses() {
  // Never deleted, so it can still be used while other statics are being destroyed.
  static auto& classes = *new std::unordered_map<std::type_index, unsigned>;
  return classes;
}

// For walks whose hooks may change the list.
std::vector<Transform*> Copied(const SiblingList& list) { return {list.begin(), list.end()}; }

// The sort is stable, so components of equal order keep the order in which they were collected, an
// object's before its children's.
void ByExecutionOrder(std::vector<Component*>& components) {
  auto order = [](Component* component) { return component->ExecutionOrder(); };
  if (!std::ranges::is_sorted(components, {}, order))
    std::ranges::stable_sort(components, {}, order);
}

}  // namespace

// ---- ticks

void World::JoinTicks(Component& component) {
  // Remembered because LeaveTick must find the same bucket even if ExecutionOrder answers
  // differently later.
  component._order = component.ExecutionOrder();
  auto& tickless = TicklessClasses();
  auto found = tickless.find(typeid(component));
  unsigned without = found == tickless.end() ? 0 : found->second;
  for (int tick = 0; tick < kTicks; ++tick) {
    // One bit for each tick: a mask of 4 leaves out tick 2, LateUpdate. A place of 0 or more means
    // the component has joined already and must not be entered twice.
    if (without >> tick & 1u || component._places[tick] >= 0) continue;
    Bucket& bucket = s_world->ticks[tick][component._order];
    component._places[tick] = static_cast<int>(bucket.components.size());
    bucket.components.push_back(&component);
  }
}

void World::MarkTickless(Component& component, Tick tick) {
  // typeid gives the actual class of the object, so a derived class has an entry of its own. Other
  // instances that have joined leave when their own base tick is called.
  TicklessClasses()[typeid(component)] |= 1u << tick;
  LeaveTick(component, tick);
}

void World::LeaveTick(Component& component, int tick) {
  if (component._places[tick] < 0) return;
  Bucket& bucket = s_world->ticks[tick][component._order];
  // Erasing would shift the components behind it and make their stored places wrong.
  bucket.components[static_cast<size_t>(component._places[tick])] = nullptr;
  ++bucket.empty;
  component._places[tick] = -1;
}

bool World::IsLeftOut(const Component& component) {
  return s_world->only && !component.GetTransform().IsBelow(s_world->only->GetTransform());
}

void World::SetOnly(const Ref<SceneObject>& root) { s_world->only = root; }

void World::RunTicks(Tick tick) {
  Members& world = *s_world;
  auto& walk = world.walks[tick];
  walk.clear();
  for (auto& [order, bucket] : world.ticks[tick]) {
    // Closes the gaps once more than half the places are empty: with 10 places, 6 empty ones are
    // enough and 5 are not. It happens before the first hook of this tick, since it moves
    // components to other places. Their order stays the same.
    if (bucket.empty > bucket.components.size() / 2) {
      size_t kept = 0;
      for (Component* component : bucket.components) {
        if (!component) continue;
        component->_places[tick] = static_cast<int>(kept);
        bucket.components[kept++] = component;
      }
      bucket.components.resize(kept);
      bucket.empty = 0;
    }
    // The size is fixed now, so a component that joins during the walk gets its first call in the
    // next one.
    walk.emplace_back(&bucket, bucket.components.size());
  }
  for (auto [bucket, count] : walk) {
    for (size_t i = 0; i < count; ++i) {
      // Read by index each time: a hook may make the vector grow and move, or empty a place
      // further on.
      Component* component = bucket->components[i];
      if (!component || (world.only && IsLeftOut(*component))) continue;
      Guarded(component, [component, tick] {
        switch (tick) {
          case Input: return component->OnInput();
          case Update: return component->OnUpdate();
          case LateUpdate: return component->OnLateUpdate();
          case FixedUpdate: return component->OnFixedUpdate();
        }
      });
    }
  }
}

void World::RunStarts() {
  std::vector<Ref<Component>> due = std::move(s_world->starts);
  // The content of a moved-from vector is not promised, hence the clear. Starts queued by an
  // OnStart land in this list and wait for the next call.
  s_world->starts.clear();
  std::vector<Component*> components;
  for (const Ref<Component>& component : due) {
    if (!component) continue;
    // Kept in the queue, so that it starts once SetOnly no longer leaves it out.
    if (s_world->only && IsLeftOut(*component))
      s_world->starts.push_back(component);
    else
      components.push_back(&*component);
  }
  ByExecutionOrder(components);
  for (Component* component : components) {
    // Objects destroyed at once stay in memory until the frame's end.
    if (!component->IsAlive() || !component->_waitsForStart) continue;
    // A component disabled and enabled again before its start is queued twice. The first entry
    // clears the flag, and the second is then skipped.
    component->_waitsForStart = false;
    if (!component->_running || component->_destroyPending || component->_owner->IsDestroyPending())
      continue;
    // Set before the hook: if OnStart switches the component off and on again, Enable joins the
    // ticks instead of queueing a second start.
    component->_started = true;
    Guarded(component, [component] { component->OnStart(); });
    if (component->IsAlive() && component->_running) JoinTicks(*component);
  }
}

void World::ForEachComponent(const std::function<void(Component&)>& call) {
  std::vector<Component*> components;
  // Everything is collected before the first call, so calls may change the tree. What they stop or
  // end is skipped by the check below.
  for (const Ref<SceneObject>& root : Scenes::Roots()) Collect(*root, components);
  ByExecutionOrder(components);
  for (Component* component : components)
    if (component->IsAlive() && component->_running) call(*component);
}

// ---- waking and sleeping

void World::Enable(Component& component) {
  // Set before the hook, so that an OnEnable which switches its own component off is noticed right
  // after it.
  component._running = true;
  Guarded(&component, [&component] { component.OnEnable(); });
  if (!component._running || !component.IsAlive()) return;
  if (component._started) {
    JoinTicks(component);
  } else if (!component._waitsForStart) {
    component._waitsForStart = true;
    s_world->starts.push_back(&component);
  }
}

void World::Disable(Component& component) {
  // The flags and ticks go before the hook runs. An entry in the start queue stays behind, and
  // RunStarts passes over it because _waitsForStart is false.
  component._running = false;
  component._waitsForStart = false;
  for (int tick = 0; tick < kTicks; ++tick) LeaveTick(component, tick);
  Guarded(&component, [&component] { component.OnDisable(); });
}

void World::Wake(std::vector<Component*>& components) {
  // Two passes, so that OnCreate has run through the whole group before the first OnEnable. Both
  // check the state again for each component, as an earlier hook may have deactivated or destroyed
  // it.
  ByExecutionOrder(components);
  for (Component* component : components) {
    if (component->_created || component->_destroyed || !component->IsAlive() ||
        !component->_owner->_active)
      continue;
    component->_created = true;
    Guarded(component, [component] { component->OnCreate(); });
  }
  for (Component* component : components) {
    if (!component->_created || component->_running || !component->IsAlive() ||
        !component->IsActiveAndEnabled())
      continue;
    Enable(*component);
  }
}

void World::SetActiveBelow(SceneObject& object, bool active, std::vector<Component*>& changed) {
  // An object is active only if its own switch and everything above it are on.
  bool now = active && object._activeSelf;
  if (object._active == now) return;  // everything below is right too
  object._active = now;
  // The first place holds the transform, which takes no part in waking and sleeping.
  for (size_t i = 1; i < object._components.size(); ++i)
    changed.push_back(object._components[i].get());
  for (Transform* child : object._transform->_children)
    SetActiveBelow(*child->_owner, now, changed);
}

void World::RefreshActive(SceneObject& object) {
  if (object._isTemplate) return;
  Transform* parent = object._transform->_parent;
  // An object without a parent counts as active only while it is in a scene. Destroy uses this to
  // switch a detached tree off.
  bool parentActive = parent ? parent->_owner->_active : object._scene != nullptr;
  // The flags of the whole tree are set before any hook runs, so hooks see one consistent state.
  std::vector<Component*> changed;
  SetActiveBelow(object, parentActive, changed);
  if (changed.empty()) return;
  if (object._active) {
    Wake(changed);
    return;
  }
  for (Component* component : changed)
    if (component->_running && component->IsAlive()) Disable(*component);
}

void World::ComponentAdded(Component& component) {
  // Nothing is lost on an inactive object: the component is woken with the others when the object
  // becomes active.
  if (!component._owner->_active) return;
  std::vector<Component*> added{&component};
  Wake(added);
}

void World::EnabledChanged(Component& component) {
  // Before OnCreate there is nothing to switch; Wake looks at the enabled state itself.
  if (!component._created || !component.IsAlive()) return;
  if (component.IsActiveAndEnabled() && !component._running)
    Enable(component);
  else if (!component.IsActiveAndEnabled() && component._running)
    Disable(component);
}

// ---- making and ending

SceneObject& World::Make(std::string name, bool isRect, bool isTemplate) {
  auto* object = new SceneObject(std::move(name), isRect);
  object->_isTemplate = isTemplate;
  return *object;
}

// Copies values and structure without a hook, and leaves the copy outside any scene. Each original
// is listed in copies with its counterpart, for objects, transforms and components alike.
SceneObject& World::CloneTree(const SceneObject& original, bool asTemplate,
                              std::vector<std::pair<Object*, Object*>>& copies) {
  SceneObject& copy = Make(original._name, original.GetRect() != nullptr, asTemplate);
  copy._tag = original._tag;
  copy._layer = original._layer;
  copy._activeSelf = original._activeSelf;
  copies.emplace_back(const_cast<SceneObject*>(&original), &copy);

  const Transform& from = *original._transform;
  copy._transform->_position = from._position;
  copy._transform->_rotation = from._rotation;
  copy._transform->_scale = from._scale;
  copies.emplace_back(original._transform, copy._transform);
  if (RectTransform* rect = original.GetRect()) {
    CopyFields(*copy._transform, *rect);
    copy.GetRect()->_size = rect->_size;  // rectangles below the top one are not computed again
  }

  for (size_t i = 1; i < original._components.size(); ++i) {
    Component& source = *original._components[i];
    if (source._destroyPending) continue;
    const TypeInfo* type = TypeRegistry::Of(source);
    std::unique_ptr<Object> made = type ? type->Create() : nullptr;
    auto* component = dynamic_cast<Component*>(made.get());
    // The component is left out and the rest of the tree is still cloned.
    if (!component) {
      Log::Error("a component of an unregistered class cannot be cloned", &source);
      continue;
    }
    // Given up only after the cast has succeeded; until then the unique_ptr deletes whatever was
    // made.
    made.release();
    CopyFields(*component, source);
    component->_enabled = source._enabled;
    component->_owner = &copy;
    copy._components.emplace_back(component);
    copies.emplace_back(&source, component);
  }
  for (Transform* child : from._children) {
    if (child->_owner->_destroyPending) continue;
    SceneObject& below = CloneTree(*child->_owner, asTemplate, copies);
    // Linked directly, since a new copy has no former parent or scene that Place would have to
    // undo.
    below._transform->_parent = copy._transform;
    copy._transform->_children.push_back(below._transform);
  }
  return copy;
}

Component* World::AttachQuietly(SceneObject& object, std::unique_ptr<Object> made) {
  auto* component = dynamic_cast<Component*>(made.get());
  if (!component || dynamic_cast<Transform*>(component)) return nullptr;
  made.release();
  component->_owner = &object;
  object._components.emplace_back(component);
  return component;
}

// Changes only the links and appends at the end of the new list. Marking the pose and refreshing
// the active state are left to the caller.
void World::Place(SceneObject& object, Transform* parent, Scene* scene) {
  Transform& transform = *object._transform;
  if (transform._parent) {
    transform._parent->_children.Remove(&transform);
    transform._parent->ChildrenReordered();
  } else if (object._scene)
    object._scene->_roots.Remove(&transform);
  transform._parent = parent;
  // Only an object without a parent stores its scene, so moving a tree changes a single scene
  // pointer.
  object._scene = parent ? nullptr : scene;
  if (parent) {
    parent->_children.push_back(&transform);
    parent->ChildrenReordered();
  } else if (scene)
    scene->_roots.push_back(&transform);
}

void World::Collect(SceneObject& object, std::vector<Component*>& components) {
  for (size_t i = 1; i < object._components.size(); ++i)
    components.push_back(object._components[i].get());
  for (Transform* child : object._transform->_children) Collect(*child->_owner, components);
}

// By index: tasks that unwind here may still add something.
void World::EndTree(SceneObject& object) {
  const SiblingList& children = object._transform->_children;
  // Children end before their parent, and an object after its components.
  for (size_t i = 0; i < children.size(); ++i) EndTree(*children[i]->_owner);
  for (size_t i = 0; i < object._components.size(); ++i) object._components[i]->EndLife();
  object.EndLife();
}

void World::TellEnd(Component& component) {
  // With these two flags turned first, Wake cannot create the component again and the next round
  // of DisableAndDestroy does not tell it twice.
  component._created = false;
  component._destroyed = true;
  Guarded(&component, [&component] { component.OnDestroy(); });
  if (component._ending) Guarded(&component, [&component] { component._ending->Raise(); });
}

// Until EndTree everything can still be read. What a hook adds or switches on meanwhile goes the
// same way, in another round.
void World::DisableAndDestroy(const std::function<void(std::vector<Component*>&)>& collect) {
  std::vector<Component*> components;
  // Each round collects anew. As long as a round had something to disable, the next begins before
  // any OnDestroy, and the loop ends when nothing collected is running or created any more.
  for (bool again = true; again;) {
    again = false;
    components.clear();
    collect(components);
    ByExecutionOrder(components);
    for (Component* component : components)
      if (component->_running && component->IsAlive()) {
        Disable(*component);
        again = true;
      }
    if (again) continue;
    for (Component* component : components) {
      if (!component->_created || component->_running || !component->IsAlive()) continue;
      TellEnd(*component);
      again = true;
    }
  }
}

void World::Destroy(SceneObject& object) {
  if (!object.IsAlive()) return;
  // Set before the hooks, so that Transform::Find and CloneTree already pass the object by.
  object._destroyPending = true;
  DisableAndDestroy([&](auto& components) { Collect(object, components); });
  if (!object.IsAlive()) return;  // a hook has destroyed it at once
  Place(object, nullptr, nullptr);
  RefreshActive(object);  // so that nothing in it wakes while its tasks unwind
  EndTree(object);
  // Freed later, because running walks and collected lists hold plain pointers to it and its
  // components.
  s_world->deadObjects.push_back(&object);
}

void World::DestroyAll(Scene& scene) {
  while (!scene._roots.empty()) {
    DisableAndDestroy([&](auto& components) {
      for (Transform* root : scene._roots) Collect(*root->_owner, components);
    });
    // Copied because each Destroy takes its root out of the list. Roots that appear meanwhile are
    // handled by the next turn of the outer loop.
    for (Transform* root : Copied(scene._roots)) Destroy(*root->_owner);
  }
}

void World::WakeAll(Scene& scene) {
  std::vector<Component*> changed;
  // All roots are activated before the first hook, so execution order holds across the whole scene
  // and not just within each root.
  for (Transform* root : Copied(scene._roots)) SetActiveBelow(*root->_owner, true, changed);
  Wake(changed);
}

void World::MoveLateRoots(Scene& from, Scene& to) {
  for (Transform* root : Copied(from._roots)) Place(*root->_owner, nullptr, &to);
}

void World::Destroy(Component& component) {
  if (!component.IsAlive()) return;
  component._destroyPending = true;
  DisableAndDestroy([&](auto& components) { components.push_back(&component); });
  if (!component.IsAlive()) return;
  component.EndLife();
  auto& siblings = component._owner->_components;
  // Looked up only after the hooks, which may have added or removed components of the same object.
  auto place = std::ranges::find(siblings, &component, &std::unique_ptr<Component>::get);
  if (place == siblings.end()) return;
  s_world->deadComponents.push_back(std::move(*place));
  siblings.erase(place);
}

void World::DestroyAfter(Ref<Object> thing, float delay) {
  // A delay of 2 asked for at time 10 is due at 12. Zero or less goes straight to the list that
  // RunDestructions empties.
  if (delay > 0)
    s_world->delayed.push_back({thing, Clock::Time() + static_cast<double>(delay)});
  else
    s_world->doomed.push_back(thing);
}

void World::RunDestructions() {
  Members& world = *s_world;
  std::erase_if(world.delayed, [&world](const Delayed& entry) {
    // The small tolerance absorbs rounding: due at 12, a clock at 11.9999995 counts as there.
    // Entries whose object is gone are dropped without waiting.
    if (entry.thing && Clock::Time() < entry.due - 1e-6) return false;
    if (entry.thing) world.doomed.push_back(entry.thing);
    return true;
  });
  // What a hook destroys here ends in this phase too.
  while (!world.doomed.empty()) {
    std::vector<Ref<Object>> doomed = std::move(world.doomed);
    world.doomed.clear();
    for (const Ref<Object>& thing : doomed) {
      if (Ref<SceneObject> object = thing.As<SceneObject>())
        Destroy(*object);
      else if (Ref<Component> component = thing.As<Component>())
        Destroy(*component);
    }
  }
  // Memory goes only after the last hook of this phase. The lists are moved out first, so the
  // members are empty while destructors run.
  auto objects = std::move(world.deadObjects);
  world.deadObjects.clear();
  for (SceneObject* object : objects) Free(*object);
  auto components = std::move(world.deadComponents);
  world.deadComponents.clear();
}

void World::Free(SceneObject& root) {
  // Children are freed first, from a copy of the list. Clearing the list then leaves the parent no
  // pointers to freed objects when it is deleted.
  for (Transform* child : Copied(root._transform->_children)) Free(*child->_owner);
  root._transform->_children.clear();
  delete &root;
}
