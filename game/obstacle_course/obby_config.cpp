/*
 * Lists the fields of the course's config assets and keeps the checkpoint count by kind of
 * minigame. Values are read through Loaded() and written through Instance().
 */
#include "game/obstacle_course/obby_config.h"

#include "engine/core/type_registry.h"

namespace Obby {

REGISTER_TYPE(Factory_Character_Obby, "Obby.Factory_Character_Obby", Asset);
REGISTER_TYPE(Factory_Config_Obby, "Obby.Factory_Config_Obby", Asset);
REGISTER_TYPE(ObbySos, "Obby.ObbySos", Asset);

void Factory_Character_Obby::Describe(Fields& fields) {
  fields("_scaleMin", _scaleMin);
  fields("_scaleMax", _scaleMax);
  fields("_scaleAnimatorSpeedMin", _scaleAnimatorSpeedMin);
  fields("_scaleAnimatorSpeedMax", _scaleAnimatorSpeedMax);
  fields("_scaleMovementMin", _scaleMovementMin);
  fields("_scaleMovementMax", _scaleMovementMax);
  fields("_scaleJumpMin", _scaleJumpMin);
  fields("_scaleJumpMax", _scaleJumpMax);
}

void Factory_Config_Obby::Describe(Fields& fields) {
  fields("_controlLookSensity", _controlLookSensity);
  fields("_checkpointSkipDeathCount", _checkpointSkipDeathCount);
  fields("_layerMaskDefault", _layerMaskDefault);
}

int ObbySos::GetCheckpointCount(Game::Minigame_Type type) {
  // Other kinds give 0, so a caller that takes the count less one as the last index gets -1.
  return type == Game::Minigame_Type::EasyObby ? Loaded()._checkpointCountEasy : 0;
}
void ObbySos::SetCheckpointCount(Game::Minigame_Type type, int count) {
  // A count for another kind is dropped silently, and the getter goes on giving 0 for it.
  if (type == Game::Minigame_Type::EasyObby) Instance()->_checkpointCountEasy = count;
}

}  // namespace Obby
