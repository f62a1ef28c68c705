#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/core/event.h"

namespace Obby {

class Character;

// Makes a character larger or smaller. Its speed, its jumps and the pace of its movements change
// with it.
class CharacterScale : public Parlex::MonoCached {
 public:
  Event<float> EventScaleChanged;

  float Current() const { return _scaleCurrent; }
  void SetScale(float scale, bool checkCeiling);  // it doesn't grow into a ceiling

  void Describe(Fields& fields) override { fields("_character", _character); }
  void OnCreate() override;

 private:
  bool IsBelowCeiling(float scale) const;

  Ref<Character> _character;
  float _scaleCurrent = 1;
  struct {
    float capsuleRadius = 0, capsuleHeight = 0, capsuleYOffset = 0;
    float stableMoveSpeedMax = 0, airMoveSpeedMax = 0, jumpUpSpeed = 0;
    Vec3 gravity{0, 0, 0};
    float maxStepHeight = 0, minRequiredStepDepth = 0;
    float fallThreshold = 0;
  } _origin;
};

}  // namespace Obby
