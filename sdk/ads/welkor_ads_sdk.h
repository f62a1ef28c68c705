#pragma once

#include <memory>

#include "sdk/ads/ads_manager.h"
#include "sdk/analytics/log_values.h"

namespace Welkor {

// All ads go through here: it decides whether one may come now and reports how it went. Callers
// need no error handling: the callback always runs once, even when nothing is shown.
class WelkorAdsSdk {
 public:
  using OnClosed = std::function<void()>;

  static void InitAds();
  static void SetManager(std::unique_ptr<IAdsManager> manager);

  // Returns whether an ad is shown.
  static bool ShowInterstitial(OnClosed onClosed, const std::string& placement,
                               const LogPairs& parameters = {});
  static bool CheckShowInterstitialAble(const std::string& placement = {});  // loaded and allowed
  static bool IsInterstitialOKToShow(const std::string& placement);
  static bool IsInterstitialReady();
  static Event<>& OnInterstitialComplete();  // raised when an interstitial has closed

  static void ShowRewarded(std::function<void(bool earned)> onReward, const std::string& placement,
                           const LogPairs& parameters = {});
  static bool IsRewardedReady();

  static void ShowAppOpen(OnClosed actionComplete = {});

  static void ShowBanner();
  static void HideBanner();
  static void ReloadBanner();
  static void ShowBannerCollapsible();
  static void HideBannerCollapsible();
  static void ReloadBannerCollapsible();
  static bool ShowMREC(AdPosition position);
  static void HideMREC();

  static bool IsNativeReady();
  static void ShowNative(const IVec2& pixels, AdPosition position);
  static void HideNative();
  static void ShowNativeFullScreen(const std::string& placement, OnClosed onClosed);

  // For developers: no ad is shown and every reward is granted.
  static bool FreeAds();
  static void SetFreeAds(bool value);

  // The placement of the last full-screen ad; asking for it clears it.
  static std::string TakePlacement();
};

}  // namespace Welkor
