/*
 * Adds up the time that the player trains on treadmills other than VIP ones and opens the currency
 * offer once the remotely configured interval is reached. Stepping off pauses the count without
 * clearing it; an opened offer or a completed interstitial sets it back to zero.
 */
#include "game/speed_course/stations/treadmill_ads_break.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/shell/ads/ads_break.h"
#include "game/shell/factory_currency.h"
#include "game/speed_course/stations/treadmill.h"
#include "game/speed_course/zoomtile_character.h"
#include "sdk/ads/welkor_ads_sdk.h"
#include "sdk/services/remote_config.h"

namespace Game {

REGISTER_TYPE(ZTL_Treadmill_AdsBreak, "Game.ZTL_Treadmill_AdsBreak", Component);

constexpr float kPollInterval = 1;  // seconds

static bool IsPlayerTraining() {
  Ref<ZTL_Character> racer = ZTL_Character::Players();
  return racer && racer->CurrentState() == ZTL_Character_State::AutoTraining &&
         racer->Treadmill() && !racer->Treadmill()->IsVIP();
}

void ZTL_Treadmill_AdsBreak::OnCreate() {
  Welkor::WelkorAdsSdk::OnInterstitialComplete().Add(
      this, &ZTL_Treadmill_AdsBreak::OnInterstitialComplete);
}

void ZTL_Treadmill_AdsBreak::OnUpdate() {
  if (!IsPlayerTraining()) {
    _retryIn = 0;
    return;
  }
  _elapsedTime += Clock::Delta();
  _retryIn -= Clock::Delta();
  auto interval = static_cast<float>(Welkor::RemoteConfig::CONFIG()->zoomtileBreakAdsInterval);
  if (_elapsedTime < interval || _retryIn > 0) return;
  if (!AdsBreak_Static::IsOKToShow()) {
    // The break stays due and _elapsedTime goes on growing, but AdsBreak_Static is asked again
    // only after a second of training, not on each update.
    _retryIn = kPollInterval;
    return;
  }
  Factory_Currency::OpenCurrencyBreakAds(Factory_Currency::ReceiveMoreCupBreakAds());
  _elapsedTime = 0;
}

}  // namespace Game
