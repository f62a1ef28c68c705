/*
 * Ties the shared templates to their names in the asset's data, which have to stay the same on
 * both sides.
 */
#include "game/presentation/config/factory_prefab.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Factory_Prefab, "Game.Factory_Prefab", Asset);

void Factory_Prefab::Describe(Fields& fields) {
  fields("_UINotificationText", _UINotificationText);
  fields("_ratingPopup", _ratingPopup);
  fields("_debugPopup", _debugPopup);
  fields("_questFocusMsg", _questFocusMsg);
  fields("_questFocusPointer", _questFocusPointer);
}

}  // namespace Game
