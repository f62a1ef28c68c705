#pragma once

#include <string>

#include "sdk/analytics/log_values.h"

namespace Welkor {

// The outside service that finds out which advertisement brought a player here.
class AttributionManager {
 public:
  static void Init();

  static void TrackEvent(const std::string& token, const LogPairs& parameters);
  // Leaves out empty values.
  static void TrackAdRevenue(const std::string& source, double revenue, const std::string& currency,
                             const std::string& adUnit, const std::string& networkName = {},
                             const std::string& placement = {}, const LogPairs& parameters = {});

  static std::string AdvertisingId();  // of this device, created at the first call
};

}  // namespace Welkor
