#include "engine/scene/device_info.h"

#include "engine/core/run_static.h"

namespace {
struct State {
  DeviceFacts facts;
  bool supplied = false;
};
RunStatic<State> s_device;
}  // namespace

void DeviceFacts::Describe(Fields& fields) {
  fields("version", version);
  fields("identifier", identifier);
  fields("model", model);
  fields("isMobile", isMobile);
  fields("language", language);
  fields("timeZone", timeZone);
  fields("isNetworkReachable", isNetworkReachable);
  fields("graphicsName", graphicsName);
  fields("graphicsMemory", graphicsMemory);
  fields("systemMemory", systemMemory);
  fields("hasCompute", hasCompute);
  fields("hasInstancing", hasInstancing);
  fields("screenWidth", screenWidth);
  fields("screenHeight", screenHeight);
  fields("safeArea", safeArea);
  fields("orientation", orientation);
  fields("dotsPerInch", dotsPerInch);
  fields("refreshRate", refreshRate);
}

const DeviceFacts& DeviceInfo::Facts() { return s_device->facts; }
DeviceFacts& DeviceInfo::Change() { return s_device->facts; }
bool DeviceInfo::IsSupplied() { return s_device->supplied; }

void DeviceInfo::Supply(const DeviceFacts& facts) {
  s_device->facts = facts;
  s_device->supplied = true;
}

Rect DeviceInfo::SafeArea() {
  const DeviceFacts& facts = s_device->facts;
  if (facts.safeArea.width > 0 && facts.safeArea.height > 0) return facts.safeArea;
  return {0, 0, static_cast<float>(facts.screenWidth), static_cast<float>(facts.screenHeight)};
}
