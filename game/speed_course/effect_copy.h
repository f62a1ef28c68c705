#pragma once

#include "engine/scene/scene_object.h"

namespace Game {

// Shows a copy of an effect for some seconds. Without an effect nothing happens.
void PlayEffect(const Ref<SceneObject>& effect, const Vec3& position, float seconds = 3,
                float scale = 1);

}  // namespace Game
