#include "game/presentation/device/device.h"

namespace Game {

// stand-in: device tiers
DeviceTier Device::Tier() { return DeviceTier::Medium; }

}  // namespace Game
