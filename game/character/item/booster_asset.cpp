/*
 * Registers the booster asset and ties its fields to their names in the authored data.
 */
#include "game/character/item/booster_asset.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Booster_Asset, "Game.Booster_Asset", Asset);

void Booster_Asset::Describe(Fields& fields) {
  fields("_type", _type);
  fields("_duration", _duration);
  fields("_referencePrefab", _referencePrefab);
}

}  // namespace Game
