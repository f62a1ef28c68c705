#pragma once

#include "engine/core/enum_names.h"

namespace Game {

enum class DeviceTier { Unset = 0, Low = 1, Medium = 2, High = 3 };
ENUM_NAMES(DeviceTier, Unset, Low, Medium, High)

// How strong this device is; found out once per run.
class Device {
 public:
  static DeviceTier Tier();
  static bool IsLowEnd() { return Tier() == DeviceTier::Low; }
  static bool IsHighEnd() { return Tier() == DeviceTier::High; }
};

}  // namespace Game
