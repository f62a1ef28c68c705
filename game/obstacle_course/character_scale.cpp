/*
 * Resizes a character and adapts its movement to the new size. OnCreate stores the original values
 * once, and SetScale computes from these rather than from the current ones, so repeated calls
 * don't add up and a scale of 1 restores the original. Body measures grow in proportion, while
 * speeds, jumps and animation pace follow Factor with limits of their own. OnCreate must therefore
 * run before SetScale, and speeds set on the controller by others are overwritten at the next
 * call.
 */
#include "game/obstacle_course/character_scale.h"

#include "engine/core/type_registry.h"
#include "game/character/skin/character_renderer.h"
#include "game/obstacle_course/character.h"
#include "game/obstacle_course/character_animator.h"
#include "game/obstacle_course/character_death.h"
#include "game/obstacle_course/obby_config.h"

namespace Obby {

REGISTER_TYPE(CharacterScale, "Obby.CharacterScale", Parlex::MonoCached);

namespace {

// Interpolates between `low` at the smallest scale, 1 at the usual one and `high` at the largest.
float Factor(float scale, float low, float high) {
  float min = Factory_Character_Obby::ScaleMin(), max = Factory_Character_Obby::ScaleMax();
  // With a largest scale of 3 and a high of 1.5, a scale of 2 lies halfway and gives 1.25. A limit
  // of exactly 1 would divide by zero, so the factor is then 1.
  if (scale >= 1) return Lerp(1.0f, high, max > 1 ? (scale - 1) / (max - 1) : 0);
  return Lerp(low, 1.0f, min < 1 ? (scale - min) / (1 - min) : 1);
}

}  // namespace

void CharacterScale::OnCreate() {
  if (!_character) _character = Get<Character>();
  const Motor& motor = *_character->Motor();
  const CharacterKC& controller = *_character->Controller();
  _origin = {
      .capsuleRadius = motor.CapsuleRadius(),
      .capsuleHeight = motor.CapsuleHeight(),
      .capsuleYOffset = motor.CapsuleCenterHeight(),
      .stableMoveSpeedMax = controller.GroundMoveSpeedMax(),
      .airMoveSpeedMax = controller.AirMoveSpeedMax(),
      .jumpUpSpeed = controller.JumpUpSpeed(),
      .gravity = controller.Gravity(),
      .maxStepHeight = motor.MaxStepHeight(),
      .minRequiredStepDepth = motor.MinStepDepth(),
      .fallThreshold = _character->FallDetector() ? _character->FallDetector()->Threshold() : 0,
  };
}

bool CharacterScale::IsBelowCeiling(float scale) const {
  constexpr float kKnee = 0.2f;
  // The ray starts above the feet and is shortened by as much, so it ends at the future head: a
  // height of 2 at scale 1.5 is searched from 0.2 up to 3.
  return Physics::Raycast(GetTransform().Position() + kUp * kKnee, kUp,
                          _origin.capsuleHeight * scale - kKnee,
                          Factory_Config_Obby::LayerMaskDefault())
      .has_value();
}

void CharacterScale::SetScale(float scale, bool checkCeiling) {
  // A refused growth changes nothing and raises no event. Shrinking is not checked.
  if (checkCeiling && scale > _scaleCurrent && IsBelowCeiling(scale)) return;
  Motor& motor = *_character->Motor();
  motor.SetCapsule(_origin.capsuleRadius * scale, _origin.capsuleHeight * scale,
                   _origin.capsuleYOffset * scale);
  motor.SetMaxStepHeight(_origin.maxStepHeight * scale);
  motor.SetMinStepDepth(_origin.minRequiredStepDepth * scale);
  if (_character->FallDetector())
    _character->FallDetector()->SetThreshold(_origin.fallThreshold * scale);
  if (_character->Renderer() && _character->Renderer()->Renderer())
    _character->Renderer()->Renderer()->SetLocalScale(Vec3(scale));

  using Limits = Factory_Character_Obby;
  CharacterKC& controller = *_character->Controller();
  float speed = Factor(scale, Limits::ScaleMovementMin(), Limits::ScaleMovementMax());
  controller.SetGroundMoveSpeedMax(_origin.stableMoveSpeedMax * speed);
  controller.SetAirMoveSpeedMax(_origin.airMoveSpeedMax * speed);
  float jump = Factor(scale, Limits::ScaleJumpMin(), Limits::ScaleJumpMax());
  controller.SetJumpUpSpeed(_origin.jumpUpSpeed * jump);
  // Gravity takes the same factor as the jump speed, so the height of a jump grows by that factor
  // while its duration stays the same, apart from drag. With 11 and 30 it is about 2 m; a factor
  // of 1.5 gives 16.5 and 45, about 3 m.
  controller.SetGravity(_origin.gravity * jump);
  if (_character->Animator())
    _character->Animator()->SetSpeed(
        Factor(scale, Limits::ScaleAnimatorSpeedMin(), Limits::ScaleAnimatorSpeedMax()));

  // Set before the event, so that listeners already read the new scale from Current().
  _scaleCurrent = scale;
  EventScaleChanged.Raise(scale);
}

}  // namespace Obby
