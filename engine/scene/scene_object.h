#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/scene/component.h"
#include "engine/scene/rect_transform.h"
#include "engine/scene/transform.h"

class Scene;
class TypeInfo;

// A thing in a scene: a name, a place in the tree, and components that make it what it is.
class SceneObject : public Object {
 public:
  // Active at once, in the active scene or below the parent.
  static Ref<SceneObject> Create(std::string name, Transform* parent = nullptr);
  static Ref<SceneObject> CreateRect(std::string name, Transform* parent = nullptr);

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  std::string PathInScene() const;  // "Canvas/Panel/Close"

  bool ActiveSelf() const { return _activeSelf; }
  bool ActiveInHierarchy() const { return _active; }
  void SetActive(bool active);

  int Layer() const { return _layer; }  // 0 to 31
  void SetLayer(int layer);
  const std::string& Tag() const { return _tag; }
  void SetTag(std::string tag) { _tag = std::move(tag); }

  Transform& GetTransform() const { return *_transform; }
  RectTransform* GetRect() const;
  Ref<Scene> GetScene() const;  // none for a template

  // Runs its OnCreate and OnEnable before it returns when the object is active.
  template <class T>
  Ref<T> Add() {
    auto component = std::make_unique<T>();
    T* added = component.get();
    Attach(std::move(component));
    return added;
  }
  Ref<Component> Add(const TypeInfo& type);
  // The fields can be set before any hook runs: Add<T>([&](T& made) { made.speed = 3; }).
  template <class T, std::invocable<T&> Setup>
  Ref<T> Add(Setup setUp) {
    auto component = std::make_unique<T>();
    T* added = component.get();
    setUp(*added);
    Attach(std::move(component));
    return added;
  }

  // By class or interface, in tree order. Children and parents include the object itself;
  // inactive objects are skipped unless asked for. What is about to be destroyed is never found.
  template <class T>
  Ref<T> Get() const {
    return First<T>(Look::Here, true);
  }
  template <class T>
  std::vector<Ref<T>> GetAll() const {
    return All<T>(Look::Here, true);
  }
  template <class T>
  Ref<T> GetInChildren(bool includeInactive = false) const {
    return First<T>(Look::Below, includeInactive);
  }
  template <class T>
  std::vector<Ref<T>> GetAllInChildren(bool includeInactive = false) const {
    return All<T>(Look::Below, includeInactive);
  }
  template <class T>
  Ref<T> GetInParents(bool includeInactive = false) const {
    return First<T>(Look::Above, includeInactive);
  }
  template <class T>
  std::vector<Ref<T>> GetAllInParents(bool includeInactive = false) const {
    return All<T>(Look::Above, includeInactive);
  }
  const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

  // Survives scene changes, with all below it. On a child it marks the root and warns.
  void SurviveSceneChanges();

  bool IsDestroyPending() const;                         // itself or a parent
  void MarkDestroyPending() { _destroyPending = true; }  // searches skip it from now on

  // Raised when the layer changes, for lists that are sorted by layer.
  Event<> layerChanged;

 private:
  friend class Component;
  friend class World;
  enum class Look { Here, Below, Above };

  explicit SceneObject(std::string name, bool isRect);
  void Attach(std::unique_ptr<Component> component);

  // Calls the function until it returns true.
  bool Search(Look where, bool includeInactive, const std::function<bool(Component&)>& call) const;
  template <class T>
  Ref<T> First(Look where, bool includeInactive) const {
    Ref<T> found;
    Search(where, includeInactive, [&](Component& component) {
      if (auto* wanted = dynamic_cast<T*>(&component)) found = wanted;
      return static_cast<bool>(found);
    });
    return found;
  }
  template <class T>
  std::vector<Ref<T>> All(Look where, bool includeInactive) const {
    std::vector<Ref<T>> found;
    Search(where, includeInactive, [&](Component& component) {
      if (auto* wanted = dynamic_cast<T*>(&component)) found.push_back(wanted);
      return false;
    });
    return found;
  }

  std::string _name;
  std::string _tag;
  int _layer = 0;
  bool _activeSelf = true;
  bool _active = false;  // with all parents, and not a template
  bool _isTemplate = false;
  bool _destroyPending = false;
  Scene* _scene = nullptr;  // of roots
  Transform* _transform;
  std::vector<std::unique_ptr<Component>> _components;  // the transform comes first
};

template <class T>
Ref<T> Component::Get() const {
  return _owner->Get<T>();
}
template <class T>
Ref<T> Component::GetInChildren(bool includeInactive) const {
  return _owner->GetInChildren<T>(includeInactive);
}
template <class T>
Ref<T> Component::GetInParents(bool includeInactive) const {
  return _owner->GetInParents<T>(includeInactive);
}

// Takes effect at the end of the frame, or after a delay in game time. Until then the thing is
// fully alive, but without a delay searches skip it at once. Destroying it twice counts once; none
// is ignored.
void Destroy(const Ref<SceneObject>& object, float delay = 0);
void Destroy(const Ref<Component>& component, float delay = 0);
// At once: hooks have run and every Ref reads none when it returns.
void DestroyNow(const Ref<SceneObject>& object);
void DestroyNow(const Ref<Component>& component);

// Where a clone goes. By default it keeps the original's local values at the top of the scene.
struct ClonePlace {
  Transform* parent = nullptr;
  bool keepWorldPose = false;    // the original's, under the new parent
  std::optional<Vec3> position;  // in the world
  std::optional<Quat> rotation;
};

// Copies the whole object with everything below, from a template or a living object; its hooks
// have run when this returns. References inside the copy point into the copy.
Ref<SceneObject> CloneObject(const Ref<SceneObject>& original, const ClonePlace& place = {});
// Copies the component's whole object; returns this component of the copy, none if it was ending.
Ref<Component> CloneComponent(const Ref<Component>& original, const ClonePlace& place = {});
template <class T>
Ref<T> Clone(const Ref<T>& original, const ClonePlace& place = {}) {
  if constexpr (std::is_same_v<T, SceneObject>)
    return CloneObject(original, place);
  else
    return CloneComponent(Ref<Component>(dynamic_cast<Component*>(&*original)), place)
        .template As<T>();
}
