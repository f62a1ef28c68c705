/*
 * Registers the settings asset and makes its two orbit vectors known under their field names.
 */
#include "game/character/camera/factory_camera.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Factory_Camera, "Game.Factory_Camera", Asset);

void Factory_Camera::Describe(Fields& fields) {
  fields("_bottomRigCarpet", _bottomRigCarpet);
  fields("_bottomRigNormal", _bottomRigNormal);
}

}  // namespace Game
