#include "game/shell/ads/ads_helper.h"

#include "base/core/data/data_master.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/run_static.h"
#include "game/presentation/ui/ui_internet_manager.h"

namespace Game {

using Parlex::Data::DataMaster;

static RunStatic<bool> s_isBannerShowing;

// stand-in: the ad service, which has no ads until it is there
bool AdsHelper::IsInterstitialOKToShow() { return false; }
bool AdsHelper::IsRewardReadyToShow() { return false; }

void AdsHelper::ShowBanner() {
  if (DataMaster::AdsBannerSkip().Value()) return HideBanner();
  UI_Internet_Manager::RequestCheck();
  *s_isBannerShowing = true;
}
void AdsHelper::HideBanner() { *s_isBannerShowing = false; }
bool AdsHelper::IsBannerShowing() { return *s_isBannerShowing; }

bool AdsHelper::ShowInterstitial(const std::string&, std::function<void()> onClosed) {
  if (!DataMaster::AdsInterSkip().Value()) UI_Internet_Manager::RequestCheck();
  if (onClosed) onClosed();
  return false;
}
bool AdsHelper::ShowInterstitial(AdsPlacement placement, std::function<void()> onClosed) {
  return ShowInterstitial(std::string(EnumText(placement)), std::move(onClosed));
}

void AdsHelper::ShowRewarded(std::function<void(bool)> onReward, AdsPlacement placement) {
  ShowRewarded(std::move(onReward), std::string(EnumText(placement)));
}
void AdsHelper::ShowRewarded(std::function<void(bool)> onReward, const std::string&) {
  bool isEarned = DataMaster::AdsRewardSkip().Value();
  if (!isEarned) {
    UI_Internet_Manager::RequestCheck();
    Parlex::UINotificationText::Push("No ads available at the moment, try again later!");
  }
  if (onReward) onReward(isEarned);
}

}  // namespace Game
