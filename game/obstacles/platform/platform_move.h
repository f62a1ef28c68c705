#pragma once

#include "base/core/components/mono_cached.h"
#include "base/ui/animation/animation_sequence.h"
#include "engine/motor/mover.h"

namespace Game {

// A platform that goes its authored way and takes along whoever stands on it. Its sequence is
// advanced by hand, one physics step at a time.
template <class Base, class AnimationSequence>
class SequencePlatform : public Base, public IMoverController {
 public:
  void Describe(Fields& fields) override {
    fields("_physicsMover", _physicsMover);
    fields("_animationSequence", _animationSequence);
  }

  void OnCreate() override {
    if (!_physicsMover) _physicsMover = this->template GetInChildren<Mover>(true);
    if (!_animationSequence)
      _animationSequence = this->template GetInChildren<AnimationSequence>(true);
    if (_physicsMover) _physicsMover->SetController(this);
  }

  void UpdateMovement(Vec3& position, Quat& rotation, float delta) override {
    if (!_animationSequence) return;
    Transform& place = this->GetTransform();
    Vec3 positionNow = place.Position();
    Quat rotationNow = place.Rotation();
    _animationSequence->sequence().Advance(delta);
    position = place.Position();
    rotation = place.Rotation();
    place.SetPositionAndRotation(positionNow, rotationNow);  // only the mover moves it
  }

 private:
  Ref<Mover> _physicsMover;  // those below when none are authored
  Ref<AnimationSequence> _animationSequence;
};

class Platform_Move : public SequencePlatform<MonoCached, Parlex::AnimationSequence> {};

}  // namespace Game
