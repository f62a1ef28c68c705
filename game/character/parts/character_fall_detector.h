#pragma once

#include "engine/scene/layers.h"
#include "game/character/character_component.h"

namespace Game {

// Kills a character that has fallen too far below its last support with nothing to land on.
class CharacterFallDetector : public Character_Component {
 public:
  Event<> EventFallDead;

  float Threshold() const { return _threshold; }
  void SetThreshold(float metres) { _threshold = metres; }
  void BeginFall();  // measured from the current height
  // Ignores things that fall themselves, such as the figure's own limbs.
  static bool IsGroundBelow(const Vec3& place, float distance, LayerMask layers);

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void Watch();  // called by the character in each frame
  bool IsSupported();

  float _threshold = 10;
  bool _raycastCheckGround = false;
  float _raycastCheckGroundDistance = 15;
  float _groundY = 0;  // of the last support
};

}  // namespace Game
