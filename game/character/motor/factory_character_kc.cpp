/*
 * Supplies the tuning that all characters share and connects it with its stored form. Get() hands
 * out the values of the loaded asset, or built-in defaults if there is none, and motor code reads
 * them on use, so a change takes effect at the next read. Describe() ties each value to the key
 * under which it is stored.
 */
#include "game/character/motor/factory_character_kc.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Factory_CharacterKC, "Game.Factory_CharacterKC", Asset);

// The reference can be written to, which tests use. It points into the asset, while the local
// Shared ends with the call, so the asset has to be held elsewhere. A reference taken before the
// asset exists keeps pointing to the defaults, so fetch it anew rather than store it.
Factory_CharacterKC::Values& Factory_CharacterKC::Get() {
  static RunStatic<Values> s_defaults;
  Shared<Factory_CharacterKC> settings = Instance();
  return settings ? settings->_values : *s_defaults;
}

// A new member of Values needs a line here, or it keeps its default whatever the asset says. The
// keys are part of the stored data: renaming one cuts off the values saved under it.
void Factory_CharacterKC::Describe(Fields& fields) {
  fields("_stableMoveSpeedMax", _values.stableMoveSpeedMax);
  fields("_stableMoveSharpness", _values.stableMoveSharpness);
  fields("_orientationMethod", _values.orientationMethod);
  fields("_orientationBonusMethod", _values.orientationBonusMethod);
  fields("_orientationSharpness", _values.orientationSharpness);
  fields("_orientationBonusSharpness", _values.orientationBonusSharpness);
  fields("_airMoveSpeedMax", _values.airMoveSpeedMax);
  fields("_airAccelerationSpeed", _values.airAccelerationSpeed);
  fields("_airDrag", _values.airDrag);
  fields("_jumpAllowedWhenSliding", _values.jumpAllowedWhenSliding);
  fields("_jumpUpSpeed", _values.jumpUpSpeed);
  fields("_jumpScalableForwardSpeed", _values.jumpScalableForwardSpeed);
  fields("_jumpPreGroundingGraceTime", _values.jumpPreGroundingGraceTime);
  fields("_jumpPostGroundingGraceTime", _values.jumpPostGroundingGraceTime);
  fields("_ladderMask", _values.ladderMask);
  fields("_ladderClimbSpeed", _values.ladderClimbSpeed);
  fields("_ladderClimbPadding", _values.ladderClimbPadding);
  fields("_ladderEnterSpeed", _values.ladderEnterSpeed);
  fields("_ladderExitSpeed", _values.ladderExitSpeed);
  fields("_jetpackPower", _values.jetpackPower);
  fields("_jetpackDuration", _values.jetpackDuration);
  fields("_jetpackRefuelDuration", _values.jetpackRefuelDuration);
  fields("_jetpackJumpMagnitude", _values.jetpackJumpMagnitude);
  fields("_carpetMoveSpeed", _values.carpetMoveSpeed);
  fields("_carpetAcceleration", _values.carpetAcceleration);
  fields("_carpetYawSpeed", _values.carpetYawSpeed);
  fields("_gravity", _values.gravity);
  fields("_heroLandingHeight", _values.heroLandingHeight);
  fields("_heroLandingLockDuration", _values.heroLandingLockDuration);
  fields("_carpetMoveExtraSpeed", _values.carpetMoveExtraSpeed);
}

}  // namespace Game
