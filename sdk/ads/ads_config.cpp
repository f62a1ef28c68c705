/*
 * Answers which rules hold for an interstitial placement and lists the settings under their field
 * names. Break decisions go through the placement lookup, so an unlisted placement falls back on
 * the general switch alone.
 */
#include "sdk/ads/ads_config.h"

namespace Welkor {

// Returns null for an empty or unlisted name; of duplicates the first entry wins. The pointer
// leads into listInterConfig, so don't keep it across changes to that list.
const InterstitialConfig* AdsConfig::GetInterstitialConfig(const std::string& placement) const {
  if (placement.empty()) return nullptr;
  auto found = std::ranges::find(listInterConfig, placement, &InterstitialConfig::placement);
  return found == listInterConfig.end() ? nullptr : &*found;
}

// With the general switch on, an entry can't turn the break off; with it off, a listed placement
// can still turn it on.
bool AdsConfig::IsAdsBreakEnable(const std::string& placement) const {
  const InterstitialConfig* own = GetInterstitialConfig(placement);
  return adsBreakEnable || (own && own->adsBreakEnable);
}

void InterstitialConfig::Describe(Fields& fields) {
  fields("placement", placement);
  fields("timeStartShow", timeStartShow);
  fields("timeBetween", timeBetween);
  fields("sessionToShow", sessionToShow);
  fields("enable", enable);
  fields("adsBreakEnable", adsBreakEnable);
}

void AdsConfig::Describe(Fields& fields) {
  fields("adsBreakEnable", adsBreakEnable);
  fields("isAdsBreakSmallRect", isAdsBreakSmallRect);
  fields("timeStartToShowBanner", timeStartToShowBanner);
  fields("timeStartToShowMREC", timeStartToShowMREC);
  fields("timeStartToShowAppOpen", timeStartToShowAppOpen);
  fields("timeStartToShowNative", timeStartToShowNative);
  fields("showAppOpenFirst", showAppOpenFirst);
  fields("timeBetweenShowBannerCollapsible", timeBetweenShowBannerCollapsible);
  fields("useBridgeForBanner", useBridgeForBanner);
  fields("useBridgeForAppOpen", useBridgeForAppOpen);
  fields("listInterConfig", listInterConfig);
  fields("timeStartToShowInter", timeStartToShowInter);
  fields("timeBetweenShowInter", timeBetweenShowInter);
}

}  // namespace Welkor
