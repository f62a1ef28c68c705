#pragma once

#include "sdk/analytics/log_values.h"

namespace Welkor {

// Services of other makers have no libraries for desktops, so they get plain requests at their
// address. Without an address nothing is sent.
class OutsideService {
 public:
  static void Tell(const std::string& address, const std::string& event, const LogPairs& pairs);
};

}  // namespace Welkor
