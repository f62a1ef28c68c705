#pragma once

#include <functional>
#include <string>

#include "game/shell/ads/ads_placement.h"
#include "sdk/analytics/log_values.h"

namespace Game {

// All ads of the game go through here. Developers can switch each kind off; a switched-off reward
// counts as earned.
class AdsHelper {
 public:
  static void ShowBanner();
  static void HideBanner();
  static bool IsBannerShowing();  // true once requested, even if no banner is visible

  // Returns whether an ad is shown. The callback runs when it is closed, or at once when there is
  // none. The parameters go to the analytics.
  static bool ShowInterstitial(const std::string& placement, std::function<void()> onClosed = {},
                               const Welkor::LogPairs& parameters = {});
  static bool ShowInterstitial(AdsPlacement placement, std::function<void()> onClosed = {});
  static bool IsInterstitialOKToShow();

  static void ShowRewarded(std::function<void(bool earned)> onReward, AdsPlacement placement);
  static void ShowRewarded(std::function<void(bool earned)> onReward, const std::string& placement);
  static bool IsRewardReadyToShow();

  static bool IsNativeAdsEnabled();  // ads in the game's own look
};

enum class AdCorner { TopLeft, TopRight, BottomLeft, BottomRight };

// An ad inside the loading screen: there is none in this game.
class NativeAdHelper {
 public:
  static void Show(float /*widthShare*/, AdCorner) {}
  static void Hide() {}
};

}  // namespace Game
