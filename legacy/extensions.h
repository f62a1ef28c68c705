#pragma once

#include "base/ui/extensions/extensions_animator.h"
#include "base/ui/extensions/extensions_camera.h"
#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/extensions/extensions_list.h"
#include "base/ui/extensions/extensions_physics.h"
#include "base/ui/extensions/extensions_rect_transform.h"
#include "base/ui/extensions/extensions_renderer.h"
#include "base/ui/extensions/extensions_transform.h"
#include "base/ui/extensions/extensions_vector.h"

// The base library's operations under the names that this framework has for them.
namespace Yarnkit {

namespace ExtensionsAnimator = ::ExtensionsAnimator;
namespace ExtensionsArray = ::ExtensionsArray;
namespace ExtensionsCamera = ::ExtensionsCameraOrthographic;
namespace ExtensionsColor = ::ExtensionsColor;
namespace ExtensionsList = ::ExtensionsList;
namespace ExtensionsRectTransform = ::ExtensionsRectTransform;
namespace ExtensionsSprite = ::ExtensionsSprite;
namespace ExtensionsSpriteRenderer = ::ExtensionsSpriteRenderer;
namespace ExtensionsVector2 = ::ExtensionsVector2;
namespace ExtensionsVector2Int = ::ExtensionsVector2Int;
namespace ExtensionsVector3 = ::ExtensionsVector3;

namespace ExtensionsGameObject {

using namespace ::ExtensionsGameObject;

// Inactive objects keep their layer, and so does everything below them.
inline void SetLayerRecursively(SceneObject& object, int layerNumber) {
  ::ExtensionsGameObject::SetLayerRecursively(object, layerNumber, false);
}

// Counts the object's own renderer and active ones below it. Without any, the box is at the world's
// origin.
inline Bounds GetRendererBounds(const SceneObject& object) {
  if (object.GetInChildren<Renderer>())
    return ::ExtensionsGameObject::GetRendererBounds(object, false);
  const Ref<Renderer> own = object.Get<Renderer>();
  return own ? own->WorldBounds() : Bounds();
}

}  // namespace ExtensionsGameObject

namespace ExtensionsRigidbody2D {

using namespace ::ExtensionsRigidbody2D;

// Pushes a body away, more weakly the further it is. The modifier tilts the push as if the
// explosion were that much lower.
void AddExplosionForce(RigidBody2D& body, float explosionForce, const Vec2& explosionPosition,
                       float explosionRadius, float upwardsModifier = 0,
                       ForceMode mode = ForceMode::Force);

}  // namespace ExtensionsRigidbody2D

namespace ExtensionsTransform {

using namespace ::ExtensionsTransform;
using ::ExtensionsTransform::RecursiveAction;

// Last child first.
inline void SetActiveChildren(Transform& transform, bool isActive) {
  ::ExtensionsGameObject::SetActiveChildren(transform.Owner(), isActive);
}

// Calls the action for objects without the component, too, with none.
template <class T>
void RecursiveAction(Transform& transform, const std::function<void(const Ref<T>&)>& action) {
  RecursiveAction(transform, [&action](Transform& at) { action(at.Get<T>()); });
}

}  // namespace ExtensionsTransform

}  // namespace Yarnkit
