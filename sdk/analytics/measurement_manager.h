#pragma once

#include <string>

#include "sdk/platform/ad_unit.h"

namespace Welkor {

// A second measuring service. The game tells it nothing so far.
class MeasurementManager {
 public:
  static void TrackAdRevenue(const std::string& /*adsType*/, const AdPayment&) {}

  // One name for all the ways to write a network's name.
  static std::string MapNetworkName(const std::string& networkName);
};

}  // namespace Welkor
