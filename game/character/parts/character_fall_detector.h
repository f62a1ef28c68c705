#pragma once

#include "game/character/character_component.h"

namespace Game {

// Kills a character that has fallen too far below the ground it stood on last.
class CharacterFallDetector : public Character_Component {
 public:
  Event<> EventFallDead;

  float Threshold() const { return _threshold; }
  void SetThreshold(float metres) { _threshold = metres; }

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void Watch();  // beats with the character
  void TakeHeight();
  bool IsGroundBelow() const;

  float _threshold = 10;
  bool _raycastCheckGround = false;
  float _raycastCheckGroundDistance = 15;
  float _groundY = 0;
};

}  // namespace Game
