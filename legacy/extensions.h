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
namespace ExtensionsRigidbody2D = ::ExtensionsRigidbody2D;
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

// Counts active renderers only.
inline Bounds GetRendererBounds(const SceneObject& object) {
  return ::ExtensionsGameObject::GetRendererBounds(object, false);
}

}  // namespace ExtensionsGameObject

namespace ExtensionsTransform {

using namespace ::ExtensionsTransform;
using ::ExtensionsTransform::RecursiveAction;

// Calls the action for objects without the component, too, with none.
template <class T>
void RecursiveAction(Transform& transform, const std::function<void(const Ref<T>&)>& action) {
  RecursiveAction(transform, [&action](Transform& at) { action(at.Get<T>()); });
}

}  // namespace ExtensionsTransform

}  // namespace Yarnkit
