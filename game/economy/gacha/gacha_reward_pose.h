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

// For an item that stands below the box's reward root already. It comes nearer to the camera by the
// depth boost, three times over, as far as it stays before it.
Gacha_Reward_Pose FitGachaReward(Transform& item, const SceneObject& box, const Camera& camera,
                                 float depthBoost);

}  // namespace Game
