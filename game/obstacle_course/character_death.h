#pragma once

#include "base/core/components/mono_cached.h"

namespace Obby {

class Character;

// Kills a character that has fallen too far below the ground it stood on last.
class CharacterFallDetector : public Parlex::MonoBase {
 public:
  float Threshold() const { return _threshold; }  // metres
  void SetThreshold(float metres) { _threshold = metres; }

  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void Tick() override;

 private:
  void TakeHeight();
  bool IsGrounded() const;
  bool IsGroundBelow() const;

  float _threshold = 10;
  bool _raycastCheckGround = false;  // a fall with ground below doesn't kill
  float _raycastCheckGroundDistance = 15;
  Ref<Character> _character;
  float _groundY = 0;
};

// What a death looks like: the player's figure falls apart where it can, others vanish.
class Character_Dead : public Parlex::MonoCachedHub<Character> {
 public:
  void OnStart() override;

 private:
  void OnDead();
  void OnRevive();
};

}  // namespace Obby
