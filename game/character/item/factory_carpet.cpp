/*
 * Registers the asset that holds the carpet's fuel settings and ties its fields to their names.
 */
#include "game/character/item/factory_carpet.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Factory_Carpet, "Game.Factory_Carpet", Asset);

void Factory_Carpet::Describe(Fields& fields) {
  fields("_useFuelSystem", _useFuelSystem);
  fields("_fuelDuration", _fuelDuration);
  fields("_fuelRefuelDuration", _fuelRefuelDuration);
}

}  // namespace Game
