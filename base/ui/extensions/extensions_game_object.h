#pragma once

#include <optional>

#include "engine/scene/scene_object.h"

namespace ExtensionsGameObject {

// Clones an object, or the object of a component, from a template or a living one, and returns the
// same kind. The clone's creation and enable hooks have run when this returns.
template <class T>
Ref<T> Create(const Ref<T>& original) {
  return Clone(original);
}
// Keeps the local values, or with worldPositionStays the place in the world.
template <class T>
Ref<T> Create(const Ref<T>& original, const std::type_identity_t<Ref<Transform>>& parent,
              bool worldPositionStays = false) {
  return Clone(original, {parent.Get(), worldPositionStays, std::nullopt, std::nullopt});
}
template <class T>
Ref<T> Create(const Ref<T>& original, const Vec3& position, const Quat& rotation,
              const std::type_identity_t<Ref<Transform>>& parent = nullptr) {
  return Clone(original, {parent.Get(), false, position, rotation});
}

// With the template's local position, rotation and scale under the parent.
Ref<SceneObject> CreateRelativeLocal(const Ref<SceneObject>& original,
                                     const Ref<Transform>& parent);
// Without a parent, at the original's place in the world plus the offset.
Ref<SceneObject> CreateRelative(const Ref<SceneObject>& original, const Vec3& offset);

void DestroyChildren(SceneObject& object);           // last child first, at the end of the frame
void DestroyChildrenImmediate(SceneObject& object);  // at once
void SetActiveChildren(SceneObject& object, bool isActive);  // last to first

// Sets the layer of the object and of everything below it. Without inactive objects, whatever is
// below them is skipped too.
void SetLayerRecursively(SceneObject& object, int layerNumber, bool includeInactive = true);

// The box around all renderers of the object and below; a box without size at the object's
// position when there are none.
Bounds GetRendererBounds(const SceneObject& object, bool includeInactive = true);

void TryRemove(const Ref<SceneObject>& object);  // at once, when it exists

template <class T>
void RemoveComponent(SceneObject& object) {
  if (Ref<T> found = object.Get<T>()) Destroy(found.template As<Component>());
}
template <class T>
void RemoveComponents(SceneObject& object) {
  std::vector<Ref<T>> all = object.GetAll<T>();
  for (auto at = all.rbegin(); at != all.rend(); ++at) Destroy(at->template As<Component>());
}

}  // namespace ExtensionsGameObject
