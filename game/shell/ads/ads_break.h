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
  // Starts the break. Always returns true.
  static bool ShowCurrencyBreakAds();
  static bool ShowCurrencyBreakAds(int overrideGemAmount);

  // False while an ad shows, a popup waits for its answer or the player can't stop.
  static bool IsOKToShow();
  static Event<bool&>& EventAsked();  // a handler that objects sets it to false

  // Shows this ad when the offer closes, however that happens, if an ad is due by then.
  static void FollowWithAd(Parlex::Popup& offer, AdsPlacement placement,
                           std::function<bool()> isDue);
};

// Starts such a break at regular intervals in a scene that has this component; the remote settings
// say how often. Any interstitial, wherever it was shown, restarts the wait.
class Ads_InterstitialAdsBreak : public Component {
 public:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  static constexpr float PollInterval = 1;  // seconds between checks whether it may start

  void Restart();

  float _elapsedTime = 0, _pollTimer = 0;  // seconds
  bool _isWaiting = false;                 // due, but it may not start yet
};

}  // namespace Game
