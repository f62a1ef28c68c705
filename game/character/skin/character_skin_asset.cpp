#include "game/character/skin/character_skin_asset.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Character_Skin_Asset, "Game.Character_Skin_Asset", Asset);

void Character_Skin_Asset::Describe(Fields& fields) {
  fields("_type", _type);
  fields("_referencePrefab", _referencePrefab);
}

}  // namespace Game
