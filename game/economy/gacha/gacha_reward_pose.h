#pragma once

#include "engine/render/camera.h"
#include "engine/scene/transform.h"

namespace Game {

// How an item comes out of a burst box, in the space that it stands in: small inside the box
// first, then large before the camera.
struct Gacha_Reward_Pose {
  Vec3 hiddenPosition{0, 0, 0}, hiddenScale{1, 1, 1};
  Vec3 shownPosition{0, 0, 0}, shownScale{1, 1, 1};
};

// For an item that is below the box's reward root already. It is moved towards the camera by three
// times the depth boost, unless that would be too close.
Gacha_Reward_Pose FitGachaReward(Transform& item, const SceneObject& box, const Camera& camera,
                                 float depthBoost);

}  // namespace Game
