#pragma once

#include "engine/render/camera.h"
#include "engine/scene/transform.h"

namespace Game {

// How an item comes out of a burst box, relative to its parent: first small inside the box, then
// large in front of the camera.
struct Gacha_Reward_Pose {
  Vec3 hiddenPosition{0, 0, 0}, hiddenScale{1, 1, 1};
  Vec3 shownPosition{0, 0, 0}, shownScale{1, 1, 1};
};

// For an item that is below the box's reward root already. It is shown nearer to the camera by
// three times the depth boost, but never behind the camera.
Gacha_Reward_Pose FitGachaReward(Transform& item, const SceneObject& box, const Camera& camera,
                                 float depthBoost);

}  // namespace Game
