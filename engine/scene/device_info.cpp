/*
 * Keeps one set of device facts for the run, which all functions here share. Supply replaces the
 * whole set, while Read lays the values of a JSON file over the present ones, using the field
 * names from Describe.
 */
#include "engine/scene/device_info.h"

#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"

namespace {
struct KnownFacts {
  DeviceFacts facts;
  bool supplied = false;
};
RunStatic<KnownFacts> s_device;
}  // namespace

// These names are the keys in device files. A fact that is not listed here cannot be set from a
// file, and a renamed key no longer matches existing files.
void DeviceFacts::Describe(Fields& fields) {
  fields("version", version);
  fields("identifier", identifier);
  fields("model", model);
  fields("isMobile", isMobile);
  fields("language", language);
  fields("timeZone", timeZone);
  fields("isNetworkReachable", isNetworkReachable);
  fields("graphicsName", graphicsName);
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

bool DeviceInfo::Read(const std::string& path) {
  std::optional<std::string> text = Files::ReadText(path);
  if (!text) {
    Log::Error(path + " cannot be read");
    return false;
  }
  // Problems with single fields are logged but do not make the result false; only an unreadable
  // file does.
  auto problems = JsonFields::ReadText(*text, JsonFields::Describing(s_device->facts),
                                       JsonFields::Unknown::Report);
  for (const auto& problem : problems)
    Log::Error(path + ": " + problem.field + " " + problem.message);
  return true;
}

Rect DeviceInfo::SafeArea() {
  const DeviceFacts& facts = s_device->facts;
  // Both sides must be positive. An area of 100 by 0 counts as empty, and with the default facts
  // the result is then 0, 0, 1280, 720.
  if (facts.safeArea.width > 0 && facts.safeArea.height > 0) return facts.safeArea;
  return {0, 0, static_cast<float>(facts.screenWidth), static_cast<float>(facts.screenHeight)};
}
