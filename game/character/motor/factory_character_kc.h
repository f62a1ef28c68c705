#pragma once

#include "base/core/components/config_asset.h"
#include "engine/scene/layers.h"

namespace Game {

// Where the player's character looks.
enum class OrientationMethod { TowardsCamera = 0, TowardsMovement = 1 };
ENUM_NAMES(OrientationMethod, TowardsCamera, TowardsMovement)
// How its up axis is corrected.
enum class OrientationBonusMethod {
  None = 0,
  TowardsGravity = 1,
  TowardsGroundSlopeAndGravity = 2
};
ENUM_NAMES(OrientationBonusMethod, None, TowardsGravity, TowardsGroundSlopeAndGravity)

// How every character moves. Speeds in units a second, sharpness as rates a second.
class Factory_CharacterKC : public Parlex::ConfigAssetSingleton<Factory_CharacterKC> {
 public:
  struct Values {
    float stableMoveSpeedMax = 4.5f;
    float stableMoveSharpness = 1000;
    OrientationMethod orientationMethod = OrientationMethod::TowardsMovement;
    OrientationBonusMethod orientationBonusMethod = OrientationBonusMethod::TowardsGravity;
    float orientationSharpness = 10, orientationBonusSharpness = 10;
    float airMoveSpeedMax = 4.5f, airAccelerationSpeed = 1000, airDrag = 0.1f;
    bool jumpAllowedWhenSliding = false;
    float jumpUpSpeed = 11, jumpScalableForwardSpeed = 0;
    float jumpPreGroundingGraceTime = 0.5f;   // a press before landing still counts
    float jumpPostGroundingGraceTime = 0.5f;  // a press just after leaving an edge still counts
    LayerMask ladderMask;
    float ladderClimbSpeed = 5, ladderClimbPadding = 0.2f;
    float ladderEnterSpeed = 15, ladderExitSpeed = 15;
    float jetpackPower = 30, jetpackDuration = 3, jetpackRefuelDuration = 1;
    float jetpackJumpMagnitude = 0.3f;
    float carpetMoveSpeed = 8, carpetAcceleration = 8, carpetYawSpeed = 120;
    Vec3 gravity{0, -30, 0};
    float heroLandingHeight = 10, heroLandingLockDuration = 0.75f;
    float carpetMoveExtraSpeed = 1.25f;
  };

  static Values& Get();  // changes hold for every character

  void Describe(Fields& fields) override;

 private:
  Values _values;
};

}  // namespace Game
