/*
 * Runs the second network's ads behind a consent check. Init opens the gate _mayLoad and requests
 * the first ads; until then the public Load methods do nothing. Failed loads are retried a limited
 * number of times, and payments are passed on to the analytics services. A closed app-open ad
 * reports to its caller after a short delay and then loads its successor.
 */
#include "sdk/ads/ads_network_bridge.h"

#include "engine/core/run_static.h"
#include "engine/scene/device_info.h"
#include "sdk/ads/ad_revenue.h"
#include "sdk/analytics/analytics_service_manager.h"
#include "sdk/analytics/attribution_manager.h"
#include "sdk/services/welkor_config.h"

namespace Welkor {

static constexpr char kBridge[] = "bridge";

AdsNetworkBridge::AdsNetworkBridge()
    : _banner(WelkorConfig::CONFIG()->bridgeBanner, kBridge),
      _bannerCollapsible(WelkorConfig::CONFIG()->bridgeBannerCollapsible, kBridge),
      _appOpen(WelkorConfig::CONFIG()->bridgeAppOpen, kBridge, FullScreenAd::Kind::AppOpen),
      _native(WelkorConfig::CONFIG()->bridgeNative, kBridge),
      _reloads{{_banner, &ReloadDelay},
               {_bannerCollapsible, &ReloadDelay},
               {_appOpen, &ReloadDelay},
               {_native, &ReloadDelay}} {
  // Both banner kinds report as BANNER, which makes LogRevenueSoon use its fixed placement for
  // them.
  Watch(_banner, "BANNER");
  Watch(_bannerCollapsible, "BANNER");
  Watch(_appOpen, "OPEN_ADS");
  Watch(_native, "NATIVE");
  _appOpen.hidden.Add(this, [this] { CloseAppOpen(); });
  _appOpen.displayFailed.Add(this, [this] { FinishAppOpen(false); });
}

void AdsNetworkBridge::Watch(AdUnit& ad, const char* adsType) {
  ad.paid.Add(this, [adsType](const AdPayment& payment) {
    AnalyticsServiceManager::LogAdImpression({{"ad_platform", payment.networkName},
                                              {"value", payment.revenue},
                                              {"currency", payment.currency}});
    AttributionManager::TrackAdRevenue(payment.networkName, payment.revenue, payment.currency,
                                       payment.adUnit);
    LogRevenueSoon(payment, adsType);
  });
}

ConsentAnswers& AdsNetworkBridge::Consent() {
  static RunStatic<ConsentAnswers> s_consent;
  return *s_consent;
}

// Ads also come when the consent service fails, but not when a player says no.
Task<> AdsNetworkBridge::Init() {
  ConsentAnswers consent = Consent();
  if (consent.hasInformation && consent.formWorks) {
    // After a no, _mayLoad stays false, so later calls such as LoadBanner load nothing either.
    if (!consent.canRequestAds) co_return;
    co_await WaitSeconds(0.1, TaskClock::Real);
  }
  InitNetworkAds();
}

void AdsNetworkBridge::InitNetworkAds() {
  _mayLoad = true;
  _banner.Load();
  _bannerCollapsible.Load();
  _appOpen.Load();
  _native.Load();
}

// The waits after failures 1 to 4 are 5.1, 10.1, 15.1 and 20.1 seconds. The fifth gives -1, which
// makes AdReload stop until a load from elsewhere; a success resets the count.
double AdsNetworkBridge::ReloadDelay(int failures) {
  return failures < s_reloadMaxAttemp ? 0.1 + s_reloadInterval * failures : -1;
}

void AdsNetworkBridge::ShowBanner() { _banner.Show({}); }

void AdsNetworkBridge::ShowBannerCollapsible() {
  AdPlace place;
  // Must be read before the height is tripled: a default height of 0.1 would give 0.1 collapsed
  // and 0.3 open.
  place.collapsedHeight = place.size.y;
  place.size.y *= 3;
  _bannerCollapsible.Show(place);
}

void AdsNetworkBridge::ShowAppOpen(std::function<void(bool)> onClosed) {
  _onAppOpenClosed = std::move(onClosed);
  _appOpen.Show();
}

void AdsNetworkBridge::FinishAppOpen(bool wasShown) {
  if (auto closed = std::exchange(_onAppOpenClosed, nullptr)) closed(wasShown);
}

Task<> AdsNetworkBridge::CloseAppOpen() {
  // The caller hears of the close only after this delay, and the next load waits until its
  // callback has returned.
  co_await WaitSeconds(s_adsCloseCallbackDelay, TaskClock::Real);
  FinishAppOpen(true);
  _appOpen.Load();
}

void AdsNetworkBridge::ShowNative(const IVec2& pixels, AdPosition position) {
  const DeviceFacts& device = DeviceInfo::Facts();
  // Sizes are shares of the shorter side: 540 by 270 pixels on a 1080 by 1920 screen become 0.5 by
  // 0.25. The lower bound of 1 prevents a division by zero.
  const int shorterSide = std::max(1, std::min(device.screenWidth, device.screenHeight));
  if (_native.IsReady()) _native.Show({position, Vec2(pixels) / static_cast<float>(shorterSide)});
}

void AdsNetworkBridge::HideNative() {
  // Without a ready ad there is nothing to hide, and no new load is requested.
  if (!_native.IsReady()) return;
  _native.Hide();
  _native.Load();
}

}  // namespace Welkor
