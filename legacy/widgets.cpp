/*
 * Registers two widget types and binds the press tween's target, scale and speed to the field
 * names under which they are described.
 */
#include "legacy/widgets.h"

#include "engine/core/type_registry.h"

namespace Yarnkit {

REGISTER_TYPE(UIGraphicScale, "Yarnkit.UIGraphicScale");
REGISTER_TYPE(SpriteRendererAnimated, "Yarnkit.SpriteRendererAnimated", MonoCached);

void UIGraphicScale::Describe(Fields& fields) {
  fields("_tfTarget", _target);
  fields("_scaleValue", _press.scale);
  fields("_scaleSpeed", _press.speed);
}

}  // namespace Yarnkit
