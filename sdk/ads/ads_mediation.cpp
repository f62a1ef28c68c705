/*
 * Shares the ad formats out between the mediation's own units and the second network. The
 * constructor connects the events, and Start then asks for the first loads. A full-screen show
 * stores its callback, and the unit's hidden or displayFailed event later leads to a Finish method
 * that hands back the result. For app-open ads and banners, the remote settings are read again at
 * each call to choose the network.
 */
#include "sdk/ads/ads_mediation.h"

#include <cmath>

#include "sdk/ads/ad_revenue.h"
#include "sdk/ads/app_open_manager.h"
#include "sdk/ads/native_ad_full_screen.h"
#include "sdk/analytics/analytics_service_manager.h"
#include "sdk/analytics/attribution_manager.h"
#include "sdk/analytics/measurement_manager.h"
#include "sdk/services/remote_config.h"
#include "sdk/services/welkor_config.h"

namespace Welkor {

static constexpr char kMediation[] = "mediation";

AdsMediation::AdsMediation()
    : _interstitial(WelkorConfig::CONFIG()->mediationInterstitial, kMediation,
                    FullScreenAd::Kind::Interstitial),
      _rewarded(WelkorConfig::CONFIG()->mediationRewarded, kMediation,
                FullScreenAd::Kind::Rewarded),
      _appOpen(WelkorConfig::CONFIG()->mediationAppOpen, kMediation, FullScreenAd::Kind::AppOpen),
      _banner(WelkorConfig::CONFIG()->mediationBanner, kMediation),
      _mrec(WelkorConfig::CONFIG()->mediationMREC, kMediation),
      _reloads{{_interstitial, &ReloadDelay},
               {_rewarded, &ReloadDelay},
               {_banner, &ReloadDelay},
               {_mrec, &ReloadDelay}} {
  // A hidden ad was on the screen, while displayFailed means it never opened; both must end the
  // show, or the caller would wait forever.
  _interstitial.hidden.Add(this, [this] { FinishInterstitial(true); });
  _interstitial.displayFailed.Add(this, [this] { FinishInterstitial(false); });
  _rewarded.rewarded.Add(this, [this] { DecideReward(true); });
  _rewarded.hidden.Add(this, &AdsMediation::FinishRewarded);
  _rewarded.displayFailed.Add(this, &AdsMediation::FinishRewarded);
  _appOpen.loaded.Add(this, &AdsMediation::OnAppOpenLoaded);
  _appOpen.hidden.Add(this, [this] { FinishAppOpen(true); });
  _appOpen.displayFailed.Add(this, [this] { FinishAppOpen(false); });
  Watch(_interstitial, "INTERSTITIAL");
  Watch(_rewarded, "REWARDED");
  Watch(_banner, "BANNER");
  Watch(_appOpen, "OPEN_ADS");
  Watch(_mrec, "MREC");
  // Comes last so that the handlers above are in place before a load can report back.
  Start();
}

Task<> AdsMediation::Start() {
  co_await WaitSeconds(0, TaskClock::Real);
  _interstitial.Load();
  _rewarded.Load();
  _banner.Load();
  _appOpen.Load();
  _mrec.Load();
  // Not awaited: the second network goes through its consent check on its own.
  _bridge.Init();
}

// 2, 4, 8, 16, 32, then always 64 seconds.
double AdsMediation::ReloadDelay(int failures) { return std::exp2(std::min(6, failures)); }

// The handler keeps only the pointer adsType, so pass a string literal or another string that
// lives as long as the ad. Each payment goes to three services at once and to LogRevenueSoon,
// which isn't awaited and reports later.
void AdsMediation::Watch(AdUnit& ad, const char* adsType) {
  ad.paid.Add(this, [adsType](const AdPayment& payment) {
    AnalyticsServiceManager::LogAdImpression({{"ad_platform", std::string(kMediation)},
                                              {"ad_source", payment.networkName},
                                              {"ad_unit_name", payment.adUnit},
                                              {"ad_format", payment.placement},
                                              {"value", payment.revenue},
                                              {"currency", payment.currency}});
    AttributionManager::TrackAdRevenue(kMediation, payment.revenue, payment.currency,
                                       payment.adUnit, payment.networkName, payment.placement);
    MeasurementManager::TrackAdRevenue(adsType, payment);
    LogRevenueSoon(payment, adsType);
  });
}

// ---- Full-screen ads

void AdsMediation::ShowInterstitial(OnClosed onClosed) {
  // Stored before Show, so that a result reported while Show is still running finds it.
  _eventInterstitialClosed = std::move(onClosed);
  _interstitial.Show();
}

void AdsMediation::FinishInterstitial(bool wasShown) {
  // The member is emptied before the call, so the callback runs once per show and may itself start
  // another show without its new callback being wiped afterwards.
  if (auto closed = std::exchange(_eventInterstitialClosed, nullptr)) closed(wasShown);
  _interstitial.Load();
}

void AdsMediation::ShowRewarded(std::function<void(bool)> onRewarded,
                                std::function<void()> onClosed) {
  _eventRewarded = std::move(onRewarded);
  _eventRewardedClosed = std::move(onClosed);
  _rewarded.Show();
}

// A player who has earned the reward keeps it, even if the game ends before the ad is closed.
void AdsMediation::DecideReward(bool isEarned) {
  // The first decision wins. For an earned reward, the call with true empties the member, and the
  // later call with false from FinishRewarded finds nothing to run. If the ad closes or fails
  // without a reward, that later call reports false.
  if (auto rewarded = std::exchange(_eventRewarded, nullptr)) rewarded(isEarned);
}

void AdsMediation::FinishRewarded() {
  if (auto closed = std::exchange(_eventRewardedClosed, nullptr)) closed();
  _rewarded.Load();
  DecideReward(false);  // unless it was earned
}

// Both the remote switch and a configured unit are needed; otherwise the mediation serves the ad.
// Readiness, loading and showing all ask here, so they agree as long as the settings stay the
// same.
static bool UsesBridgeForAppOpen() {
  return RemoteConfig::CONFIG()->IsUseBridgeForAppOpen() &&
         !WelkorConfig::CONFIG()->bridgeAppOpen.empty();
}

bool AdsMediation::IsAppOpenReady() {
  return UsesBridgeForAppOpen() ? _bridge.IsAppOpenReady() : _appOpen.IsReady();
}

void AdsMediation::LoadAppOpen() {
  if (UsesBridgeForAppOpen())
    _bridge.LoadAppOpen();
  else
    _appOpen.Load();
}

void AdsMediation::ShowAppOpen(OnClosed onClosed) {
  // The bridge keeps this callback itself and reports the result, so FinishAppOpen plays no part
  // on this path.
  if (UsesBridgeForAppOpen()) return _bridge.ShowAppOpen(std::move(onClosed));
  _eventAppOpenClosed = std::move(onClosed);
  _appOpen.Show();
}

void AdsMediation::FinishAppOpen(bool wasShown) {
  if (auto closed = std::exchange(_eventAppOpenClosed, nullptr)) closed(wasShown);
  if (wasShown) _appOpen.Load();
}

// Runs after every load of the mediation's app-open ad; the manager itself lets only the first
// call count. Without a manager nothing happens.
void AdsMediation::OnAppOpenLoaded() {
  if (Ref<WelkorAppOpenManager> manager = WelkorAppOpenManager::Instance())
    manager->CheckShowAppOpenFirst();
}

void AdsMediation::ShowNativeFullScreen(const std::string& placement,
                                        std::function<void()> onClosed) {
  WelkorNativeAdFullScreen::Show(placement, std::move(onClosed), 3);
}

// ---- Ads over a part of the screen

static bool UsesBridgeForBanner() {
  return RemoteConfig::CONFIG()->IsUseBridgeForBanner() &&
         !WelkorConfig::CONFIG()->bridgeBanner.empty();
}

void AdsMediation::ShowBanner() {
  if (UsesBridgeForBanner())
    _bridge.ShowBanner();
  else
    _banner.Show({});
}

// Hides both, so it doesn't matter which network showed the banner or whether the setting has
// changed since.
void AdsMediation::HideBanner() {
  _banner.Hide();
  _bridge.HideBanner();
}

void AdsMediation::ReloadBanner() {
  // Only the second network is asked for a new banner here; for the mediation's banner this call
  // does nothing.
  if (UsesBridgeForBanner()) _bridge.LoadBanner();
}

// The size is a share of the shorter screen side, the measure AdsNetworkBridge::ShowNative also
// uses: on a side of 1080 pixels, about 363 by 302.
void AdsMediation::ShowMREC(AdPosition position) { _mrec.Show({position, {0.336f, 0.28f}}); }

void AdsMediation::ShowNative(const IVec2& pixels, AdPosition position) {
  _bridge.ShowNative(pixels, position);
}

}  // namespace Welkor
