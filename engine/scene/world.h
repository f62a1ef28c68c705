#pragma once

#include <functional>
#include <vector>

#include "engine/core/log.h"
#include "engine/scene/scene_object.h"

// How the engine manages living objects: which hook runs when, and when memory is freed. Only
// engine/scene includes this.
class World {
 public:
  enum Tick { Input, Update, LateUpdate, FixedUpdate };
  static constexpr int kTicks = 4;

  static void RunStarts();
  static void RunTicks(Tick tick);
  static void RunDestructions();

  // Called by the base class's tick: a class without one of its own is never called again.
  static void MarkTickless(Component& component, Tick tick);

  // Call this after the object or a parent was activated, deactivated or moved to another parent.
  static void RefreshActive(SceneObject& object);
  static void ComponentAdded(Component& component);
  static void EnabledChanged(Component& component);

  static void Destroy(SceneObject& object);
  static void Destroy(Component& component);
  static void DestroyAfter(Ref<Object> thing, float delay);

  static SceneObject& Make(std::string name, bool isRect, bool isTemplate);
  static SceneObject& CloneTree(const SceneObject& original, bool asTemplate,
                                std::vector<std::pair<Object*, Object*>>& copies);
  // Adds a component without any hook; none when the object given is no component.
  static Component* AttachQuietly(SceneObject& object, std::unique_ptr<Object> component);
  // Puts it below a parent, or at the top of a scene, without any hook.
  static void Place(SceneObject& object, Transform* parent, Scene* scene);
  static void Free(SceneObject& root);

  // All objects of a scene: every OnDisable, then every OnDestroy, while all can still be read.
  // What a hook creates in it meanwhile ends too.
  static void DestroyAll(Scene& scene);
  static void WakeAll(Scene& scene);
  // Objects that handlers of "scene unloaded" have made belong to the next scene.
  static void MoveLateRoots(Scene& from, Scene& to);

  static void ForEachComponent(const std::function<void(Component&)>& call);  // running ones
  // For the engine's own events: what a handler throws is logged, and the engine goes on.
  template <class... Args>
  static void Raise(Event<Args...>& event, std::type_identity_t<Args>... args) {
    try {
      event.Raise(args...);
    } catch (const std::exception& error) {
      Log::Error(std::string("a listener to the engine failed: ") + error.what());
    }
  }

  // While set, only objects below this one get ticks and starts.
  static void SetOnly(const Ref<SceneObject>& root);

 private:
  static void Collect(SceneObject& object, std::vector<Component*>& components);
  static void SetActiveBelow(SceneObject& object, bool active, std::vector<Component*>& changed);
  static void Wake(std::vector<Component*>& components);
  static void Enable(Component& component);
  static void Disable(Component& component);
  static void JoinTicks(Component& component);
  static void LeaveTick(Component& component, int tick);
  static void TellEnd(Component& component);
  static void EndTree(SceneObject& object);
  static void DisableAndDestroy(const std::function<void(std::vector<Component*>&)>& collect);
  static bool IsLeftOut(const Component& component);
};
