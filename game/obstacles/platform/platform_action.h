#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "base/ui/animation/animation_sequence.h"
#include "engine/tween/tween_handle.h"
#include "game/obstacles/triggers.h"

namespace Game {

// A button in the floor: it turns something, or shows or hides it, and comes up again after a
// while.
class PlatformAction : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void ResetPlatform();

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnUpdate() override;
  void OnTriggerEnterFunc(Ref<Character>) override;

 private:
  void StartTime();

  bool _isRotate = false;  // plays the sequence instead of showing or hiding
  Ref<Parlex::AnimationSequence> _sequence;
  Ref<SceneObject> _goHide;
  bool _isHidden = false;  // despite its name, whether the object is active at rest
  Ref<Transform> _btnTrans;
  Ref<Countdown_KickOff_Something> _countdown;  // optional; shows the time that is left

  bool _isAction = false;
  float _yOriginButton = 0;
  Vec3 _posOriginRotate{0, 0, 0};
  Quat _rotOriginRotate{1, 0, 0, 0};
  TweenHandle _reset;
};

}  // namespace Game
