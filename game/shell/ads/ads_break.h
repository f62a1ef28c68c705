#pragma once

#include "engine/core/event.h"
#include "engine/scene/component.h"
#include "game/shell/ads/ads_placement.h"

namespace Parlex {
class Popup;
}

namespace Game {

// A break for ads: gems for watching one, or an ad for declining.
class AdsBreak_Static {
 public:
  // Always true: a break that is due is taken.
  static bool ShowCurrencyBreakAds();
  static bool ShowCurrencyBreakAds(int overrideGemAmount);

  // Breaks wait for an ad, for the answer to an open popup and for a player who can't stop now.
  static bool IsOKToShow();
  static Event<bool&>& EventAsked();  // who objects sets it to false

  // However the player closes an offer, this ad follows if it is due by then.
  static void FollowWithAd(Parlex::Popup& offer, AdsPlacement placement,
                           std::function<bool()> isDue);
};

// Brings such a break every so often where a scene has this; the remote settings say how often.
// Any interstitial, wherever it was shown, begins the wait anew.
class Ads_InterstitialAdsBreak : public Component {
 public:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  static constexpr float PollInterval = 1;  // seconds between looks whether it may come

  void Restart();

  float _elapsedTime = 0, _pollTimer = 0;  // seconds
  bool _isWaiting = false;                 // due, but it may not come yet
};

}  // namespace Game
