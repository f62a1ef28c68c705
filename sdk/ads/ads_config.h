#pragma once

#include <string>
#include <vector>

#include "engine/core/fields.h"

namespace Welkor {

// When interstitials of one placement may come. Times are in seconds.
struct InterstitialConfig {
  std::string placement;
  float timeStartShow = 60;  // after the first start ever
  float timeBetween = 30;    // since the last full-screen ad
  int sessionToShow = 1;     // the first start of the game that may show one
  bool enable = true;
  bool adsBreakEnable = true;

  void Describe(Fields& fields);
};

// When ads may come. "Start" counts from the first start of the game ever, in seconds.
struct AdsConfig {
  bool adsBreakEnable = true;  // a break before every interstitial; else its placement decides
  bool isAdsBreakSmallRect = false;
  float timeStartToShowBanner = 60;
  float timeStartToShowMREC = 0;
  float timeStartToShowAppOpen = 60;
  float timeStartToShowNative = 60;
  bool showAppOpenFirst = false;  // one while the splash is still up
  float timeBetweenShowBannerCollapsible = 30;
  bool useBridgeForBanner = false;  // the second network serves them
  bool useBridgeForAppOpen = false;
  std::vector<InterstitialConfig> listInterConfig;
  float timeStartToShowInter = 60;  // of placements without an entry of their own
  float timeBetweenShowInter = 40;

  const InterstitialConfig* GetInterstitialConfig(const std::string& placement) const;
  bool IsAdsBreakEnable(const std::string& placement) const;

  void Describe(Fields& fields);
};

}  // namespace Welkor
