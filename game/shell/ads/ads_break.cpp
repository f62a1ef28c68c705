#include "game/shell/ads/ads_break.h"

#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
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

bool AdsBreak_Static::IsOKToShow() {
  return Parlex::PopupManager::Count() == 0 && !IsPlayerDead() &&
         AdsHelper::IsInterstitialOKToShow();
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
  _pollTimer = 0;
  _isWaiting = !AdsBreak_Static::IsOKToShow();
  if (_isWaiting) return;
  AdsBreak_Static::ShowCurrencyBreakAds();
  _elapsedTime = 0;
}

}  // namespace Game
