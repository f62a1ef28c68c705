#pragma once

#include "sdk/platform/ad_unit.h"

namespace Welkor {

// Reports to the maker's analytics what an ad has earned and where in the game it was shown, a
// moment after the other services.
Task<> LogRevenueSoon(AdPayment payment, std::string adsType);

}  // namespace Welkor
