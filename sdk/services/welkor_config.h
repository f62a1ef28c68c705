#pragma once

#include <string>

#include "engine/core/asset.h"
#include "engine/core/enum_names.h"

namespace Welkor {

enum class GameStudio { NON = -1, Orvane = 0, TESSALY = 1 };
ENUM_NAMES(GameStudio, NON, Orvane, TESSALY)

// How the services know this game: content/WelkorSdk/Welkor.WelkorConfig.json. Without an address a
// service stays off, without an id an ad format.
class WelkorConfig : public Asset {
 public:
  static Shared<WelkorConfig> CONFIG();  // none when the game ships without services
  static void Init();                    // takes away blanks around the texts

  GameStudio studio = GameStudio::NON;
  std::string appToken = "game";

  // The second ad network.
  std::string bridgeBanner, bridgeBannerCollapsible, bridgeInterstitial, bridgeNative,
      bridgeRewarded, bridgeAppOpen;
  std::string bridgeBannerIos, bridgeBannerCollapsibleIos, bridgeInterstitialIos, bridgeNativeIos,
      bridgeRewardedIos, bridgeAppOpenIos;
  bool bridgeTestAdsOnDevelopmentBuild = false;
  // The ad mediation.
  std::string mediationSdkKey, bridgeAndroidAppId, bridgeIosAppId;
  std::string mediationBanner, mediationInterstitial, mediationRewarded, mediationMREC,
      mediationAppOpen;
  std::string mediationBannerIos, mediationInterstitialIos, mediationRewardedIos, mediationMRECIos,
      mediationAppOpenIos;
  std::string mediationBannerBottom, mediationBannerBottomIos;
  bool useBridgeBanner = false, useBridgeCollapsible = false, useBridgeAppOpen = false,
       useBridgeNative = false;

  std::string thirdNetworkKey, thirdNetworkRewarded;
  std::string attributionAppToken;
  std::string measurementAppKey;

  // Where the services are.
  std::string analyticsAddress;         // the maker's own
  std::string analyticsServiceAddress;  // the outside one, with remote settings
  std::string attributionAddress;
  std::string preferencesKey;  // enciphers the services' own records

  void Describe(Fields& fields) override;
};

}  // namespace Welkor
