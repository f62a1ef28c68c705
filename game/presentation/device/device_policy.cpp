/*
 * Gives the same fixed detail settings on every device, without asking for its tier; the Apply
 * calls return without touching anything.
 */
#include "game/presentation/device/device_policy.h"

namespace Game {

// stand-in: device policies
void DevicePolicy::ApplyRenderPolicy() {}
void DevicePolicy::ApplyPhysicsPolicy() {}
void DevicePolicy::ApplyCameraPolicy(const Ref<::Camera>&) {}

bool DevicePolicy::EnableLodBias() { return false; }
float DevicePolicy::LowEndLodBias() { return 0.5f; }
float DevicePolicy::KeyboardLodCullThreshold() { return 0.1f; }
float DevicePolicy::KeyboardLodFixedSize() { return 10; }

}  // namespace Game
