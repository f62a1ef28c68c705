#pragma once

#include "engine/core/ref.h"
#include "game/shell/minigame/minigame_type.h"

class Camera;

namespace Game {

// What each device tier gets: how finely it draws and how much happens at once.
class DevicePolicy {
 public:
  // How many of a minigame's authored NPCs a low-end device has, as a share.
  struct Policy {
    float AIScale = 0.5f;
    float AITreadmillScale = 0.5f;
  };
  static Policy Current();  // of the minigame that is being played
  static Policy Get(Minigame_Type type);

  static int Scale(int count, float scale);  // rounded up; only low-end devices scale
  static int ScaleAICount(int count) { return Scale(count, Current().AIScale); }
  static int ScaleTreadmillCount(int count) { return Scale(count, Current().AITreadmillScale); }

  // Call both once per run, at the start.
  static void ApplyRenderPolicy();
  static void ApplyPhysicsPolicy();

  static void ApplyCameraPolicy(const Ref<::Camera>& camera);

  // The painting game draws so much that all but high-end devices save on the rest meanwhile.
  static void ApplyPaintKeyboardRenderPolicy();
  static void RestorePaintKeyboardRenderPolicy();

  static constexpr bool EnableRenderPolicy() { return true; }
  static constexpr bool EnablePhysicsPolicy() { return true; }
  static constexpr bool EnableCameraPolicy() { return true; }
  static constexpr bool EnableSpawnScaling() { return true; }
  static constexpr bool EnableLodBias() { return false; }

  static constexpr float LowEndLodBias() { return 0.5f; }   // of all detail groups
  static constexpr float LowEndCameraFar() { return 200; }  // metres, in the obstacle course
  // Key fields that take up less of the picture's height than this are not drawn.
  static constexpr float LowKeyboardLodCullThreshold() { return 0.1f; }
  static constexpr float MediumKeyboardLodCullThreshold() { return 0.1f; }
  static constexpr float HighKeyboardLodCullThreshold() { return 0.085f; }
  static float KeyboardLodCullThreshold();                      // of this device
  static constexpr float KeyboardLodFixedSize() { return 10; }  // metres
};

}  // namespace Game
