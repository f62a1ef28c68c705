#pragma once

#include <string>

#include "sdk/platform/ad_unit.h"

namespace Welkor {

// A second measuring service. So far the game sends it nothing.
class MeasurementManager {
 public:
  static void TrackAdRevenue(const std::string& /*adsType*/, const AdPayment&) {}

  // Gives all spellings of a network's name one form.
  static std::string MapNetworkName(const std::string& networkName);
};

}  // namespace Welkor
