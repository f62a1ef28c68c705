#pragma once

#include <string>
#include <string_view>

#include "engine/core/enum_names.h"

namespace Game {

enum class DeviceTier { Unset = 0, Low = 1, Medium = 2, High = 3 };
ENUM_NAMES(DeviceTier, Unset, Low, Medium, High)

// How strong this device is and what it may afford; determined once per run, at the first call.
class Device {
 public:
  static const std::string& GPUName();  // in lower case, without trade marks; may be empty
  static int RAM_MB();
  static bool SupportsCompute();
  static bool SupportsInstancing();

  static DeviceTier Tier();
  static bool IsLowEnd() { return Tier() == DeviceTier::Low; }
  static bool IsMidEnd() { return Tier() == DeviceTier::Medium; }
  static bool IsHighEnd() { return Tier() == DeviceTier::High; }

  static bool UseBetterSettings() { return !IsLowEnd(); }
  static bool UseOutlineEffect() { return IsHighEnd(); }  // else shaders draw outlines
  static bool AllowRealtimeShadows() { return !IsLowEnd(); }
  static bool AllowSoftShadows() { return IsHighEnd(); }
  static bool AllowPostProcessing() { return !IsLowEnd(); }
  static bool AllowBloom() { return IsHighEnd(); }
  static bool AllowOcclusionCulling() { return !IsLowEnd(); }
  static bool AllowGPUInstancing() { return SupportsInstancing(); }
  static bool AllowComputeShaders() { return SupportsCompute() && !IsLowEnd(); }

  static int GetTextureLimit();  // how many of the largest mip levels to leave out
  static int GetQualityIndex(DeviceTier tier);
  static void ApplyQualityLevel();

  // The rule behind all this. Takes the name that the graphics device reports, and megabytes.
  static DeviceTier TierOf(std::string_view graphicsName, int memory);
};

}  // namespace Game
