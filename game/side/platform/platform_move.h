#pragma once

#include "base/core/components/mono_cached.h"
#include "base/ui/animation/animation_sequence.h"
#include "engine/motor/mover.h"

namespace Game {

// A platform that goes its authored way and takes along whoever stands on it. Its sequence is
// advanced by hand, one physics step at a time.
class Platform_Move : public MonoCached, public IMoverController {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void UpdateMovement(Vec3& position, Quat& rotation, float delta) override;

 private:
  Ref<Mover> _physicsMover;  // those below when none are authored
  Ref<Parlex::AnimationSequence> _animationSequence;
};

}  // namespace Game
