#include "legacy/widgets.h"

#include "engine/core/type_registry.h"

namespace Yarnkit {

REGISTER_TYPE(SpriteRendererAnimated, "Yarnkit.SpriteRendererAnimated", MonoCached);

}  // namespace Yarnkit
