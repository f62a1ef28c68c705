/*
 * Decides when a break for ads may start and starts it. The component counts game time up to the
 * configured interval, then asks IsOKToShow about once a second until it agrees. A completed
 * interstitial resets the count through Restart.
 */
#include "game/shell/ads/ads_break.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/factory_currency.h"
#include "sdk/ads/welkor_ads_sdk.h"
#include "sdk/services/remote_config.h"

namespace Game {

REGISTER_TYPE(Ads_InterstitialAdsBreak, "Game.Ads_InterstitialAdsBreak", Component);

bool AdsBreak_Static::ShowCurrencyBreakAds() {
  Factory_Currency::OpenCurrencyBreakAds();
  return true;
}
bool AdsBreak_Static::ShowCurrencyBreakAds(int overrideGemAmount) {
  Factory_Currency::OpenCurrencyBreakAds(overrideGemAmount);
  return true;
}

static RunStatic<Event<bool&>> s_asked;

Event<bool&>& AdsBreak_Static::EventAsked() { return *s_asked; }

bool AdsBreak_Static::IsOKToShow() {
  bool isOK = Parlex::PopupManager::Count() == 0 && AdsHelper::IsInterstitialOKToShow();
  // Handlers are asked only when nothing else objects. They share one variable, so a later handler
  // sees what an earlier one has set.
  if (isOK) s_asked->Raise(isOK);
  return isOK;
}

void AdsBreak_Static::FollowWithAd(Parlex::Popup& offer, AdsPlacement placement,
                                   std::function<bool()> isDue) {
  // Whether an ad is due is settled when the popup starts to close, but the ad comes only when it
  // has closed.
  auto onClose = [popup = Ref(&offer), placement, isDue = std::move(isDue)] {
    if (isDue())
      popup->OnCloseEnd.Add(nullptr, [placement] { AdsHelper::ShowInterstitial(placement); });
  };
  offer.OnCloseStart.Add(nullptr, onClose);
}

void Ads_InterstitialAdsBreak::OnCreate() {
  Welkor::WelkorAdsSdk::OnInterstitialComplete().Add(this, &Ads_InterstitialAdsBreak::Restart);
}

void Ads_InterstitialAdsBreak::Restart() {
  _elapsedTime = 0;
  _isWaiting = false;
}

void Ads_InterstitialAdsBreak::OnUpdate() {
  float& timer = _isWaiting ? _pollTimer : _elapsedTime;
  float period = _isWaiting ? PollInterval
                            : static_cast<float>(Welkor::RemoteConfig::CONFIG()->breakAdsInterval);
  timer += Clock::Delta();
  if (timer < period) return;
  // Cleared at each attempt, so a refusal is followed by a full second of waiting: with an
  // interval of 45, the attempts come at about 45, 46 and 47 s.
  _pollTimer = 0;
  _isWaiting = !AdsBreak_Static::IsOKToShow();
  if (_isWaiting) return;
  AdsBreak_Static::ShowCurrencyBreakAds();
  _elapsedTime = 0;
}

}  // namespace Game
