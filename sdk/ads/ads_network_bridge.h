#pragma once

#include <functional>

#include "sdk/ads/ad_reload.h"

namespace Welkor {

// Stands in for a service that asks players whether they agree to ads.
struct ConsentAnswers {
  bool hasInformation = true;
  bool formWorks = true;
  bool canRequestAds = true;
};

// The second ad network. It asks for consent, then keeps one ad of each format loaded.
class AdsNetworkBridge : public Object {
 public:
  AdsNetworkBridge();

  static ConsentAnswers& Consent();

  Task<> Init();

  void LoadBanner() { Load(_banner); }
  void ShowBanner();
  void HideBanner() { _banner.Hide(); }
  void LoadBannerCollapsible() { Load(_bannerCollapsible); }
  void ShowBannerCollapsible();
  void HideBannerCollapsible() { _bannerCollapsible.Hide(); }

  void ShowAppOpen(std::function<void(bool wasShown)> onClosed);
  bool IsAppOpenReady() const { return _appOpen.IsReady(); }
  void LoadAppOpen() { Load(_appOpen); }

  void ShowNative(const IVec2& pixels, AdPosition position);  // nothing without a loaded ad
  bool IsNativeReady() const { return _native.IsReady(); }
  void HideNative();

 private:
  static constexpr double s_reloadInterval = 5;  // seconds for each failure
  static constexpr int s_reloadMaxAttemp = 5;
  static constexpr double s_adsCloseCallbackDelay = 0.2;  // seconds

  static double ReloadDelay(int failures);
  void Watch(AdUnit& ad, const char* adsType);
  void InitNetworkAds();
  void Load(AdUnit& ad) {
    if (_mayLoad) ad.Load();
  }
  void FinishAppOpen(bool wasShown);
  Task<> CloseAppOpen();

  bool _mayLoad = false;  // not before the player has been asked, nor after a no
  BoardAd _banner, _bannerCollapsible;
  FullScreenAd _appOpen;
  BoardAd _native;
  AdReload _reloads[4];
  std::function<void(bool)> _onAppOpenClosed;
};

}  // namespace Welkor
