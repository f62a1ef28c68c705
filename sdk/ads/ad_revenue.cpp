/*
 * Waits a tenth of a second, then logs the payment. The parameters are taken by value because the
 * coroutine outlives the call that started it.
 */
#include "sdk/ads/ad_revenue.h"

#include "sdk/ads/welkor_ads_sdk.h"
#include "sdk/services/welkor_sdk.h"

namespace Welkor {

Task<> LogRevenueSoon(AdPayment payment, std::string adsType) {
  co_await WaitSeconds(0.1, TaskClock::Real);
  std::string placement = adsType == "BANNER" ? "Banner" : WelkorAdsSdk::TakePlacement();
  WelkorSdk::LogAdsRevenue(adsType, payment.revenue, payment.currency, payment.networkName,
                           payment.adUnit, placement);
}

}  // namespace Welkor
