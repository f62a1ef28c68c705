#pragma once

#include "sdk/platform/ad_unit.h"

namespace Welkor {

// Tells the maker's analytics, a moment after the other services, what an ad has earned and where
// in the game it was shown.
Task<> LogRevenueSoon(AdPayment payment, std::string adsType);

}  // namespace Welkor
