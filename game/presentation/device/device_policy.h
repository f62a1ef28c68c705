#pragma once

#include "engine/core/ref.h"

class Camera;

namespace Game {

// What each device tier gets: how finely it draws and how much happens at once.
class DevicePolicy {
 public:
  static void ApplyRenderPolicy();
  static void ApplyPhysicsPolicy();
  static void ApplyCameraPolicy(const Ref<::Camera>& camera);

  static bool EnableLodBias();
  static float LowEndLodBias();  // of all detail groups, on low-end devices
  // A key field that stands lower in the picture than this is not drawn.
  static float KeyboardLodCullThreshold();
  static float KeyboardLodFixedSize();  // metres
};

}  // namespace Game
