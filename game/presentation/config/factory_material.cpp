/*
 * Ties the shared materials and textures to their names in the asset's data; a name changed here
 * no longer matches existing data.
 */
#include "game/presentation/config/factory_material.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Factory_Material, "Game.Factory_Material", Asset);

void Factory_Material::Describe(Fields& fields) {
  fields("_platformFade", _platformFade);
  fields("_materialFreeze", _materialFreeze);
  fields("_autoTiling", _autoTiling);
  fields("_texBrick", _texBrick);
  fields("_texBrickNormal", _texBrickNormal);
}

}  // namespace Game
