/*
 * Covers the life of a scene object: making it with its transform, adding components, searching
 * the tree, destroying and cloning. The tree-wide work is left to World. Creating and cloning keep
 * one order: build the object, place it, let a rectangle work out its size, and only then refresh
 * its activity, so that hooks meet an object that is complete.
 */
#include "engine/scene/scene_object.h"

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scenes.h"
#include "engine/scene/world.h"

REGISTER_TYPE(Component, "Component");
REGISTER_TYPE(Transform, "Transform", Component);
REGISTER_TYPE(RectTransform, "RectTransform", Transform);
REGISTER_TYPE(SceneObject, "SceneObject").Callable("SetActive", &SceneObject::SetActive);

SceneObject::SceneObject(std::string name, bool isRect) : _name(std::move(name)) {
  std::unique_ptr<Transform> transform;
  if (isRect)
    transform = std::make_unique<RectTransform>();
  else
    transform = std::make_unique<Transform>();
  _transform = transform.get();
  // The owner is set directly, since the transform doesn't go through Attach and so isn't
  // announced to World as an added component.
  _transform->_owner = this;
  _components.push_back(std::move(transform));
}

static Ref<SceneObject> CreateObject(std::string name, Transform* parent, bool isRect) {
  SceneObject& object = World::Make(std::move(name), isRect, false);
  if (parent) object.SetLayer(parent->Owner().Layer());
  World::Place(object, parent, parent ? nullptr : &Scenes::ForNewObjects());
  // Has to follow the placing, because the size depends on the parent's.
  if (RectTransform* rect = object.GetRect()) rect->OnAuthored();
  World::RefreshActive(object);
  return &object;
}

Ref<SceneObject> SceneObject::Create(std::string name, Transform* parent) {
  return CreateObject(std::move(name), parent, false);
}
Ref<SceneObject> SceneObject::CreateRect(std::string name, Transform* parent) {
  return CreateObject(std::move(name), parent, true);
}

std::string SceneObject::PathInScene() const {
  Transform* parent = _transform->Parent();
  return parent ? parent->Owner().PathInScene() + "/" + _name : _name;
}

void SceneObject::SetActive(bool active) {
  if (_activeSelf == active) return;
  _activeSelf = active;
  World::RefreshActive(*this);
}

void SceneObject::SetLayer(int layer) {
  if (layer < 0 || layer > 31) {
    // A number out of range is logged and the old layer stays.
    Log::Error("a layer is a number from 0 to 31, not " + std::to_string(layer), this);
    return;
  }
  if (_layer == layer) return;
  _layer = layer;
  layerChanged.Raise();
}

RectTransform* SceneObject::GetRect() const { return dynamic_cast<RectTransform*>(_transform); }

Ref<Scene> SceneObject::GetScene() const { return _transform->Root().Owner()._scene; }

// Adds a component whose type is known only at run time. Returns none, after logging, for types
// that are no component and for transforms, as each object gets its one transform in the
// constructor.
Ref<Component> SceneObject::Add(const TypeInfo& type) {
  std::unique_ptr<Object> made = type.Create();
  auto* component = dynamic_cast<Component*>(made.get());
  if (!component || dynamic_cast<Transform*>(component)) {
    Log::Error(type.FullName() + " is no component to add", this);
    return {};
  }
  // Ownership passes from the Object pointer to a Component pointer for the same thing. On the
  // refusal above, made still owns it and deletes it.
  made.release();
  Attach(std::unique_ptr<Component>(component));
  return component;
}

void SceneObject::Attach(std::unique_ptr<Component> component) {
  Component& added = *component;
  // The owner must be set before World hears of the component, as hooks may ask for it.
  added._owner = this;
  _components.push_back(std::move(component));
  World::ComponentAdded(added);
}

bool SceneObject::IsDestroyPending() const {
  for (const Transform* at = _transform; at; at = at->Parent())
    if (at->Owner()._destroyPending) return true;
  return false;
}

bool SceneObject::Search(Look where, bool includeInactive,
                         const std::function<bool(Component&)>& call) const {
  // Ends the search for everything beyond this object too: children when looking below, parents
  // when looking above.
  if (_destroyPending) return false;
  // Objects of a template are never active in the hierarchy, so there their own switch decides.
  bool isSeen = includeInactive || _active || (_isTemplate && _activeSelf);
  if (isSeen)
    for (size_t i = 0; i < _components.size(); ++i)
      if (!_components[i]->_destroyPending && call(*_components[i])) return true;
  // Looking up goes on past an inactive object, whose own components were merely skipped.
  if (where == Look::Above) {
    Transform* parent = _transform->Parent();
    return parent && parent->Owner().Search(where, includeInactive, call);
  }
  // An unseen object hides all below it. In a template this matters, since a child's own switch
  // can be on under a parent that is off.
  if (where == Look::Below && isSeen)
    for (int i = 0; i < _transform->ChildCount(); ++i)
      if (_transform->Child(i).Owner().Search(where, includeInactive, call)) return true;
  return false;
}

void Destroy(const Ref<SceneObject>& object, float delay) {
  if (!object) return;
  // Marked at once so that searches skip it while World still holds it; with a delay it can be
  // found until its time comes.
  if (delay <= 0) object->MarkDestroyPending();
  World::DestroyAfter(object, delay);
}

void Destroy(const Ref<Component>& component, float delay) {
  if (!component) return;
  if (dynamic_cast<Transform*>(&*component)) {
    Log::Error("a transform can only be destroyed with its object", &*component);
    return;
  }
  if (delay <= 0) component->MarkDestroyPending();
  World::DestroyAfter(component, delay);
}

void DestroyNow(const Ref<SceneObject>& object) {
  if (object) World::Destroy(*object);
}

void DestroyNow(const Ref<Component>& component) {
  // A transform is ignored here without a message, unlike in Destroy.
  if (component && !dynamic_cast<Transform*>(&*component)) World::Destroy(*component);
}

// Clones the whole object and returns the copy of the wanted part, which is the object itself or
// one of its components.
static Ref<Object> CloneAny(const Ref<SceneObject>& original, Object* wanted,
                            const ClonePlace& place) {
  std::vector<std::pair<Object*, Object*>> copies;
  SceneObject& copy = World::CloneTree(*original, false, copies);
  std::ranges::sort(copies);
  auto copyOf = [&copies](Object* object) -> Object* {
    auto found = std::ranges::lower_bound(copies, object, {}, &std::pair<Object*, Object*>::first);
    // What isn't in the list was not copied, so a reference to it stays as it is.
    return found != copies.end() && found->first == object ? found->second : object;
  };
  for (auto& [from, to] : copies)
    RemapObjects([made = to](Fields& fields) { made->Describe(fields); }, copyOf);

  const Transform& source = original->GetTransform();
  World::Place(copy, place.parent, place.parent ? nullptr : &Scenes::ForNewObjects());
  Transform& transform = copy.GetTransform();
  if (RectTransform* rect = copy.GetRect()) rect->OnAuthored();
  if (place.keepWorldPose) {
    transform.SetPositionAndRotation(source.Position(), source.Rotation());
    // Corrects the local scale by wanted / current on each axis. An original of world scale 2 and
    // local scale 2, put under a parent of scale 4, reaches 8; the factor 0.25 makes the local
    // scale 0.5 and the world scale 2 again. An axis at zero is not divided and stays zero.
    Vec3 wantedScale = source.WorldScale(), scale = transform.WorldScale();
    for (int i = 0; i < 3; ++i)
      if (scale[i] != 0) scale[i] = wantedScale[i] / scale[i];
    transform.SetLocalScale(transform.LocalScale() * scale);
  }
  // Set after the kept pose, so an explicit position or rotation wins over it.
  if (place.position) transform.SetPosition(*place.position);
  if (place.rotation) transform.SetRotation(*place.rotation);
  Object* copied = copyOf(wanted);
  // If the lookup gives back the original, the wanted part was not copied and the result is none.
  // The Ref is made before hooks run, so it reads none if one of them destroys the copy.
  const Ref<Object> result = copied == wanted ? nullptr : copied;
  World::RefreshActive(copy);
  return result;
}

Ref<SceneObject> CloneObject(const Ref<SceneObject>& original, const ClonePlace& place) {
  return CloneAny(original, &*original, place).As<SceneObject>();
}

Ref<Component> CloneComponent(const Ref<Component>& original, const ClonePlace& place) {
  return CloneAny(&original->Owner(), &*original, place).As<Component>();
}
