/*
 * Loads the game's service settings on first use and keeps them. CONFIG() reads the file and then
 * has Init trim the texts, so callers get the trimmed values. Describe ties it together: it lists
 * the fields both for reading and for trimming.
 */
#include "sdk/services/welkor_config.h"

#include "engine/core/fields.h"
#include "engine/core/resources.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"

namespace Welkor {

REGISTER_TYPE(WelkorConfig, "Welkor.WelkorConfig", Asset);

static constexpr char kPath[] = "WelkorSdk/Welkor.WelkorConfig";

// Asks whether the file exists before loading it, so a game without services simply gets none. As
// long as nothing is loaded, each call looks again.
Shared<WelkorConfig> WelkorConfig::CONFIG() {
  static RunStatic<Shared<WelkorConfig>> s_config;
  if (!*s_config && Resources::Exists(std::string(kPath) + ".json")) {
    *s_config = Resources::Load<WelkorConfig>(kPath);
    // Init calls CONFIG() itself. That works because s_config is already filled by now; called
    // earlier, it would start the loading over again.
    if (*s_config) Init();
  }
  return *s_config;
}

// Uses Describe with a visitor that rewrites the values in place: " abc " becomes "abc". Fields of
// other kinds, such as the switches, are passed over. A blank text ends up empty and so counts as
// not set.
void WelkorConfig::Init() {
  struct TrimAllStringFields : Fields {
    void Visit(std::string_view, const FieldType& type, void* value) override {
      if (type.kind != FieldKind::Text) return;
      type.SetText(value, Utf8::Trimmed(type.GetText(value)));
    }
  } trim;
  if (Shared<WelkorConfig> config = CONFIG()) config->Describe(trim);
}

// The names are the keys in the JSON file. A new member has to be listed here, or it is neither
// read nor trimmed.
void WelkorConfig::Describe(Fields& fields) {
  fields("studio", studio);
  fields("appToken", appToken);
  fields("bridgeBanner", bridgeBanner);
  fields("bridgeBannerCollapsible", bridgeBannerCollapsible);
  fields("bridgeInterstitial", bridgeInterstitial);
  fields("bridgeNative", bridgeNative);
  fields("bridgeRewarded", bridgeRewarded);
  fields("bridgeAppOpen", bridgeAppOpen);
  fields("bridgeBannerIos", bridgeBannerIos);
  fields("bridgeBannerCollapsibleIos", bridgeBannerCollapsibleIos);
  fields("bridgeInterstitialIos", bridgeInterstitialIos);
  fields("bridgeNativeIos", bridgeNativeIos);
  fields("bridgeRewardedIos", bridgeRewardedIos);
  fields("bridgeAppOpenIos", bridgeAppOpenIos);
  fields("bridgeTestAdsOnDevelopmentBuild", bridgeTestAdsOnDevelopmentBuild);
  fields("mediationSdkKey", mediationSdkKey);
  fields("bridgeAndroidAppId", bridgeAndroidAppId);
  fields("bridgeIosAppId", bridgeIosAppId);
  fields("mediationBanner", mediationBanner);
  fields("mediationInterstitial", mediationInterstitial);
  fields("mediationRewarded", mediationRewarded);
  fields("mediationMREC", mediationMREC);
  fields("mediationAppOpen", mediationAppOpen);
  fields("mediationBannerIos", mediationBannerIos);
  fields("mediationInterstitialIos", mediationInterstitialIos);
  fields("mediationRewardedIos", mediationRewardedIos);
  fields("mediationMRECIos", mediationMRECIos);
  fields("mediationAppOpenIos", mediationAppOpenIos);
  fields("mediationBannerBottom", mediationBannerBottom);
  fields("mediationBannerBottomIos", mediationBannerBottomIos);
  fields("useBridgeBanner", useBridgeBanner);
  fields("useBridgeCollapsible", useBridgeCollapsible);
  fields("useBridgeAppOpen", useBridgeAppOpen);
  fields("useBridgeNative", useBridgeNative);
  fields("thirdNetworkKey", thirdNetworkKey);
  fields("thirdNetworkRewarded", thirdNetworkRewarded);
  fields("attributionAppToken", attributionAppToken);
  fields("measurementAppKey", measurementAppKey);
  fields("analyticsAddress", analyticsAddress);
  fields("analyticsServiceAddress", analyticsServiceAddress);
  fields("attributionAddress", attributionAddress);
  // EncryptUtils derives its key from the trimmed text. Another value makes the records already
  // stored on devices unreadable.
  fields("preferencesKey", preferencesKey);
}

}  // namespace Welkor
