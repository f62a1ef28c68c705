#pragma once

#include "sdk/analytics/log_values.h"

namespace Welkor {

// Services of other makers have no libraries for desktops: they are told by plain requests to
// their address. Without an address nobody is told.
class OutsideService {
 public:
  static void Tell(const std::string& address, const std::string& event, const LogPairs& pairs);
};

}  // namespace Welkor
