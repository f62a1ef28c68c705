/*
 * Declares the ad service that puts the mediation's units and the second network behind one
 * interface. Simple requests are passed straight on here, while shows with a callback are stored
 * until the ad reports its end. Native ads and collapsible banners always come from the bridge;
 * app-open ads and plain banners may come from either side.
 */
#pragma once

#include "sdk/ads/ads_manager.h"
#include "sdk/ads/ads_network_bridge.h"

namespace Welkor {

// Serves ads from the ad mediation and keeps one of each format loaded; some formats come from
// the second network.
class AdsMediation : public Object, public IAdsManager {
 public:
  AdsMediation();

  void ShowInterstitial(OnClosed onClosed) override;
  bool IsInterstitialReady() override { return _interstitial.IsReady(); }
  void ShowRewarded(std::function<void(bool earned)> onRewarded,
                    std::function<void()> onClosed) override;
  bool IsRewardedReady() override { return _rewarded.IsReady(); }
  void ShowAppOpen(OnClosed onClosed) override;
  bool IsAppOpenReady() override;
  void LoadAppOpen() override;
  void ShowBanner() override;
  void HideBanner() override;
  void ReloadBanner() override;
  void ShowMREC(AdPosition position) override;
  void HideMREC() override { _mrec.Hide(); }
  void ShowBannerCollapsible() override { _bridge.ShowBannerCollapsible(); }
  void HideBannerCollapsible() override { _bridge.HideBannerCollapsible(); }
  void ReloadBannerCollapsible() override { _bridge.LoadBannerCollapsible(); }
  void ShowNative(const IVec2& pixels, AdPosition position) override;
  bool IsNativeReady() override { return _bridge.IsNativeReady(); }
  void HideNative() override { _bridge.HideNative(); }
  void ShowNativeFullScreen(const std::string& placement, std::function<void()> onClosed) override;

 private:
  static double ReloadDelay(int failures);
  Task<> Start();
  void Watch(AdUnit& ad, const char* adsType);
  void FinishInterstitial(bool wasShown);
  void DecideReward(bool isEarned);
  void FinishRewarded();
  void FinishAppOpen(bool wasShown);
  void OnAppOpenLoaded();

  FullScreenAd _interstitial, _rewarded, _appOpen;
  BoardAd _banner, _mrec;
  // Holds references to the ads and adds handlers to them on construction, so it must be declared
  // after them. For the same reason this object must not be moved.
  AdReload _reloads[4];
  AdsNetworkBridge _bridge;

  // The callbacks of the ad on the screen.
  OnClosed _eventInterstitialClosed, _eventAppOpenClosed;
  std::function<void(bool)> _eventRewarded;  // none once it is decided
  std::function<void()> _eventRewardedClosed;
};

}  // namespace Welkor
