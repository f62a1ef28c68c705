/*
 * Passes the game's requests for ads on to the ad SDK, after looking at the saved switches that
 * turn each kind off. Callers get their answer through callbacks, also when no ad opens, so they
 * can continue from there in either case. Placements given as enum values are turned into their
 * names first.
 */
#include "game/shell/ads/ads_helper.h"

#include "base/core/data/data_master.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/commit.h"
#include "engine/core/run_static.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/ui/ui_internet_manager.h"
#include "sdk/ads/welkor_ads_sdk.h"
#include "sdk/services/remote_config.h"

namespace Game {

using Parlex::Data::DataMaster;

using Welkor::WelkorAdsSdk;

static RunStatic<bool> s_isBannerShowing;

void AdsHelper::ShowBanner() {
  if (DataMaster::AdsBannerSkip().Value()) return HideBanner();
  UI_Internet_Manager::RequestCheck();
  WelkorAdsSdk::ShowBanner();
  *s_isBannerShowing = true;
}
void AdsHelper::HideBanner() {
  *s_isBannerShowing = false;
  WelkorAdsSdk::HideBanner();
}
bool AdsHelper::IsBannerShowing() { return *s_isBannerShowing; }

bool AdsHelper::ShowInterstitial(const std::string& placement, std::function<void()> onClosed,
                                 const Welkor::LogPairs& parameters) {
  if (DataMaster::AdsInterSkip().Value()) {
    // The caller goes on as if the ad had been closed, and does so before this function returns.
    if (onClosed) onClosed();
    return false;
  }
  UI_Internet_Manager::RequestCheck();
  return WelkorAdsSdk::ShowInterstitial(std::move(onClosed), placement, parameters);
}
bool AdsHelper::ShowInterstitial(AdsPlacement placement, std::function<void()> onClosed) {
  return ShowInterstitial(std::string(EnumText(placement)), std::move(onClosed));
}
bool AdsHelper::IsInterstitialOKToShow() { return WelkorAdsSdk::CheckShowInterstitialAble(); }

void AdsHelper::ShowRewarded(std::function<void(bool)> onReward, AdsPlacement placement) {
  ShowRewarded(std::move(onReward), std::string(EnumText(placement)));
}
void AdsHelper::ShowRewarded(std::function<void(bool)> onReward, const std::string& placement) {
  // The caller's callback runs first, so what it pays out is already in the data when the save is
  // asked for. An unearned reward asks for no save.
  auto reward = [onReward = std::move(onReward)](bool isEarned) {
    if (onReward) onReward(isEarned);
    if (isEarned) Commit::Ask();
  };
  bool isSkipped = DataMaster::AdsRewardSkip().Value();
  if (!isSkipped) UI_Internet_Manager::RequestCheck();
  if (!isSkipped && WelkorAdsSdk::IsRewardedReady())
    return WelkorAdsSdk::ShowRewarded(std::move(reward), placement);
  // Reached without an ad, for two reasons: rewards are switched off, which pays at once, or none
  // is ready, which answers false.
  reward(isSkipped);
  if (!isSkipped)  // after the caller's own message, which would replace it
    Parlex::UINotificationText::Push(
        Factory_Localize::Get("No ads available at the moment, try again later!"));
}
bool AdsHelper::IsRewardReadyToShow() { return WelkorAdsSdk::IsRewardedReady(); }

bool AdsHelper::IsNativeAdsEnabled() { return Welkor::RemoteConfig::CONFIG()->isNativeAdsEnabled; }

}  // namespace Game
