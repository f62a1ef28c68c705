/*
 * Turns what a character does into parameters and states of its animator. Every setter goes
 * through Animator(), which looks the animator up on first use, so a call without a figure does
 * nothing. SetGround, SetClimb and SetJump fire a trigger and then write IsClimbing and IsJumping
 * so that at most one of the two is true.
 */
#include "game/obstacle_course/character_animator.h"

#include "engine/core/type_registry.h"
#include "game/character/parts/hash_dictionary.h"

namespace Obby {

REGISTER_TYPE(CharacterAnimator, "Obby.CharacterAnimator", Parlex::MonoCached);

namespace {

// Adds four ids to the inherited ones; IsClimbing, IsJumping, ClimbY and VelocityZ come from the
// base.
struct HashDictionary : Game::HashDictionary {
  static constexpr int Climb = AnimationId("Climb"), Ground = AnimationId("Ground");
  static constexpr int Jump = AnimationId("Jump"), OnGround = AnimationId("OnGround");
};

}  // namespace

const Ref<::Animator>& CharacterAnimator::Animator() {
  if (!_animator) _animator = GetInChildren<::Animator>(true);
  return _animator;
}

bool CharacterAnimator::Has(int parameter, AnimationParameterKind kind) {
  return Animator() && _animator->HasParameter(parameter, kind);
}
void CharacterAnimator::SetBoolIfExists(int parameter, bool value) {
  if (Animator()) _animator->SetBool(parameter, value);
}
void CharacterAnimator::SetFloatIfExists(int parameter, float value) {
  if (Animator()) _animator->SetFloat(parameter, value);
}
void CharacterAnimator::SetTriggerIfExists(int parameter) {
  if (!Has(parameter, AnimationParameterKind::Trigger)) return;
  // The exchange stores the new trigger and hands back the previous one for the reset, so a
  // pending old trigger can't fire later. Reset has to come before set: when both are the same
  // trigger, the other order would clear it again.
  _animator->ResetTrigger(std::exchange(_lastTrigger, parameter));
  _animator->SetTrigger(parameter);
}
void CharacterAnimator::SetSpeed(float speed) {
  if (Animator()) _animator->SetSpeed(speed);
}

void CharacterAnimator::SetGround() {
  SetTriggerIfExists(HashDictionary::Ground);
  SetBoolIfExists(HashDictionary::IsClimbing, false);
  SetBoolIfExists(HashDictionary::IsJumping, false);
}
void CharacterAnimator::SetClimb() {
  SetTriggerIfExists(HashDictionary::Climb);
  SetBoolIfExists(HashDictionary::IsClimbing, true);
  SetBoolIfExists(HashDictionary::IsJumping, false);
}
void CharacterAnimator::SetJump() {
  SetTriggerIfExists(HashDictionary::Jump);
  SetBoolIfExists(HashDictionary::IsJumping, true);
  SetBoolIfExists(HashDictionary::IsClimbing, false);
}
void CharacterAnimator::SetOnGround(bool isOnGround) {
  SetBoolIfExists(HashDictionary::OnGround, isOnGround);
  SetBoolIfExists(HashDictionary::IsJumping, !isOnGround);
}
void CharacterAnimator::SetClimbY(float height) {
  // Two units of height move ClimbY by one, so 3 gives 1.5.
  SetFloatIfExists(HashDictionary::ClimbY, height * 0.5f);
}
void CharacterAnimator::SetVelocityZ(float velocity) {
  SetFloatIfExists(HashDictionary::VelocityZ, velocity);
}

void CharacterAnimator::Play(const char* state) {
  if (!Animator()) return;
  _animator->Rebind();
  _animator->Play(state);
}

}  // namespace Obby
