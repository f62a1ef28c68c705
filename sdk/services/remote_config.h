#pragma once

#include <optional>
#include <string>

#include "engine/core/asset.h"
#include "engine/core/event.h"
#include "sdk/ads/ads_config.h"

namespace Welkor {

// Settings that the maker can change remotely. The copy of the maker's server is in force, else
// that of the outside service, and until one has come, what the game is shipped with.
class RemoteConfig {
 public:
  int testInt = 12;
  std::string testStr = "hello12";
  int breakAdsInterval = 60;               // seconds
  std::string minigameSortOrder;           // names with commas
  int zoomtileBreakAdsInterval = 60;       // seconds
  int paintKeyboardBreakAdsInterval = 60;  // seconds
  bool isNativeAdsEnabled = false;
  bool isInternetRequiredEnabled = true;  // without a connection the game does not go on
  int upAppVersion = -1;     // from this version on the app shows hardly any ads; 0 and less: never
  std::string adsConfigStr;  // the ad settings as JSON, in the outside service's copy
  bool logEnable = true;
  std::optional<AdsConfig> adsConfig = AdsConfig();

  static Shared<RemoteConfig> CONFIG();       // the settings in force, never none
  static Event<>& EventLoadConfigComplete();  // the outside service's copy has come

  static void Init();         // takes what the game is shipped with
  static void SetTestMode();  // until the game ends every ad may come at once
  // False when a value does not fit its setting; then nothing changes.
  static bool LoadServiceCopy(const std::string& json);

  // Seconds.
  float GetTimeStartToShowBanner() const;
  float GetTimeStartToShowMREC() const;
  float GetTimeStartToShowAppOpen() const;
  float GetTimeStartToShowNative() const;
  float GetTimeBetweenShowBannerCollapsible() const;
  float GetTimeStartToShowInterstitial(const std::string& placement) const;
  float GetTimeBetweenShowInterstitial(const std::string& placement) const;

  bool CheckInterstitialAvaiableInThisSession(const std::string& placement) const;
  bool IsBlockInterstitial(const std::string& placement) const;
  bool IsAdsBreakEnable(const std::string& placement) const;
  bool IsAdsBreakSmallRect() const;
  bool IsShowAppOpenFirst() const;
  bool IsUseBridgeForBanner() const { return adsConfig && adsConfig->useBridgeForBanner; }
  bool IsUseBridgeForAppOpen() const { return adsConfig && adsConfig->useBridgeForAppOpen; }
  bool IsUpAppVersion() const;

  void DecodeData();  // adsConfigStr into adsConfig
  // Checks each of the three copies once, when it is taken over, so that readers can trust the
  // values: an impossible waiting time becomes its default, and a warning names the field.
  void CheckNumbers();
  static void WarnOfDefault(const std::string& field, const std::string& problem);
  void Describe(Fields& fields);

 private:
  const InterstitialConfig* OwnOf(const std::string& placement) const;
};

// What the game is shipped with: content/WelkorSdk/Welkor.RemoteConfig.json.
class LocalRemoteConfig : public Asset {
 public:
  RemoteConfig config;

  void Describe(Fields& fields) override { fields("config", config); }
};

// The maker's server sends it with each session.
class ServerConfig {
 public:
  std::optional<RemoteConfig> remoteConfig;

  static Shared<ServerConfig> CONFIG();  // none after an empty one was sent
  static void Set(Shared<ServerConfig> config);
  static Event<>& EventLoadConfigComplete();

  void Describe(Fields& fields) { fields("remoteConfig", remoteConfig); }
};

}  // namespace Welkor
