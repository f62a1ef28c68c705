#pragma once

#include "game/character/character_component.h"

namespace Game {

// Kills a character that has fallen too far below its last support with nothing to land on.
class CharacterFallDetector : public Character_Component {
 public:
  Event<> EventFallDead;

  float Threshold() const { return _threshold; }
  void SetThreshold(float metres) { _threshold = metres; }
  void BeginFall();  // where it is now

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void Watch();  // beats with the character
  bool IsSupported();
  bool IsGroundBelow() const;

  float _threshold = 10;
  bool _raycastCheckGround = false;
  float _raycastCheckGroundDistance = 15;
  float _groundY = 0;  // of the last support
};

}  // namespace Game
