#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/animation/animator.h"

namespace Obby {

// Passes what a character does on to the animator of its figure. Parameters that the current figure
// doesn't have are ignored.
class CharacterAnimator : public Parlex::MonoCached {
 public:
  bool Has(int parameter, AnimationParameterKind kind);
  void SetBoolIfExists(int parameter, bool value);
  void SetFloatIfExists(int parameter, float value);
  void SetTriggerIfExists(int parameter);  // cancels the previous one
  void SetSpeed(float speed);

  void SetGround();
  void SetClimb();
  void SetJump();
  void SetOnGround(bool isOnGround);
  void SetClimbY(float height);       // on the ladder
  void SetVelocityZ(float velocity);  // 0 standing, 1 at full speed

  void PlayWin() { Play("Win"); }
  void PlaySit() { Play("Sit"); }
  void PlayJumpScare() { Play("JumpScare"); }

 private:
  const Ref<::Animator>& Animator();
  void Play(const char* state);

  Ref<::Animator> _animator;  // changes with the skin
  int _lastTrigger = 0;
};

}  // namespace Obby
