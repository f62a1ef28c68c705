#pragma once

#include <functional>
#include <string>

#include "sdk/platform/ad_unit.h"

namespace Welkor {

// Serves the ads. Every operation returns at once; its callback reports how it went.
class IAdsManager {
 public:
  virtual ~IAdsManager() = default;

  // How a show without a reward went: false when the ad could not open.
  using OnClosed = std::function<void(bool wasShown)>;

  virtual void ShowInterstitial(OnClosed onClosed) = 0;
  virtual bool IsInterstitialReady() = 0;
  // onRewarded runs as soon as the reward is decided, which may be before the ad closes.
  virtual void ShowRewarded(std::function<void(bool earned)> onRewarded,
                            std::function<void()> onClosed) = 0;
  virtual bool IsRewardedReady() = 0;
  virtual void ShowAppOpen(OnClosed onClosed) = 0;
  virtual bool IsAppOpenReady() = 0;
  virtual void LoadAppOpen() = 0;
  virtual void ShowBanner() = 0;
  virtual void HideBanner() = 0;
  virtual void ReloadBanner() = 0;
  virtual void ShowMREC(AdPosition position) = 0;
  virtual void HideMREC() = 0;
  virtual void ShowBannerCollapsible() = 0;
  virtual void HideBannerCollapsible() = 0;
  virtual void ReloadBannerCollapsible() = 0;
  virtual void ShowNative(const IVec2& pixels, AdPosition position) = 0;
  virtual bool IsNativeReady() = 0;
  virtual void HideNative() = 0;
  virtual void ShowNativeFullScreen(const std::string& placement,
                                    std::function<void()> onClosed) = 0;
};

}  // namespace Welkor
