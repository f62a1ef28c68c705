#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "base/ui/animation/animation_sequence.h"
#include "engine/tween/tween_handle.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// A button in the floor: it turns something, or shows or hides it, and comes up again after a
// while.
class PlatformAction : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void ResetPlatform();

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnTriggerEnterFunc(Ref<Character>) override;

 private:
  bool _isRotate = false;  // plays the sequence instead of showing or hiding
  Ref<Parlex::AnimationSequence> _sequence;
  Ref<SceneObject> _goHide;
  bool _isHidden = false;  // despite its name, whether the object is active at rest
  Ref<Transform> _btnTrans;

  bool _isAction = false;
  float _yOriginButton = 0;
  Vec3 _posOriginRotate{0, 0, 0};
  Quat _rotOriginRotate{1, 0, 0, 0};
  TweenHandle _reset;
};

}  // namespace Game
