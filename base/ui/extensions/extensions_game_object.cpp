/*
 * Helpers that clone objects relative to their original and apply one operation to a whole branch
 * of the scene. Cloning goes through the Create templates of the header, and destroying children
 * is handed on to ExtensionsTransform.
 */
#include "base/ui/extensions/extensions_game_object.h"

#include "base/ui/extensions/extensions_transform.h"
#include "engine/render/renderer.h"

namespace ExtensionsGameObject {
Ref<SceneObject> CreateRelativeLocal(const Ref<SceneObject>& original,
                                     const Ref<Transform>& parent) {
  Ref<SceneObject> clone = Create(original, parent);
  const Transform& from = original->GetTransform();
  Transform& to = clone->GetTransform();
  // The clone's hooks have already run inside Create, so they don't see the values written here.
  to.SetLocalPosition(from.LocalPosition());
  to.SetLocalRotation(from.LocalRotation());
  to.SetLocalScale(from.LocalScale());
  return clone;
}

Ref<SceneObject> CreateRelative(const Ref<SceneObject>& original, const Vec3& offset) {
  const Transform& from = original->GetTransform();
  return Create(original, from.Position() + offset, from.Rotation());
}

void DestroyChildren(SceneObject& object) {
  ExtensionsTransform::DestroyChildren(object.GetTransform());
}

void DestroyChildrenImmediate(SceneObject& object) {
  ExtensionsTransform::DestroyChildrenImmediate(object.GetTransform());
}

void SetActiveChildren(SceneObject& object, bool isActive) {
  // The loop walks its own copy of the list, so hooks that add or remove children can't upset the
  // iteration. A child that is gone by its turn is skipped.
  std::vector<Ref<Transform>> children = object.GetTransform().Children();
  for (auto child = children.rbegin(); child != children.rend(); ++child)
    if (*child) (*child)->Owner().SetActive(isActive);
}

void SetLayerRecursively(SceneObject& object, int layerNumber, bool includeInactive) {
  // Looks at the object's own flag, not at its parents'. This applies to the first object too: if
  // it is inactive, nothing is changed at all.
  if (!includeInactive && !object.ActiveSelf()) return;
  object.SetLayer(layerNumber);
  for (const Ref<Transform>& child : object.GetTransform().Children())
    SetLayerRecursively(child->Owner(), layerNumber, includeInactive);
}

Bounds GetRendererBounds(const SceneObject& object, bool includeInactive) {
  std::vector<Ref<Renderer>> renderers = object.GetAllInChildren<Renderer>(includeInactive);
  if (renderers.empty()) return {object.GetTransform().Position(), Vec3(0)};
  // Starts from a real box, because an empty one at the origin would stretch the result to reach
  // there. Adding the first box again in the loop changes nothing.
  Bounds all = renderers[0]->WorldBounds();
  for (const Ref<Renderer>& renderer : renderers) all.Encapsulate(renderer->WorldBounds());
  return all;
}

void TryRemove(const Ref<SceneObject>& object) {
  if (object) DestroyNow(object);
}

}  // namespace ExtensionsGameObject
