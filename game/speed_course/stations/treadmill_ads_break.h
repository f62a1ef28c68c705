#pragma once

#include "engine/scene/component.h"

namespace Game {

// Interrupts long trainings with an offer. Training on a VIP treadmill doesn't count; any other ad
// that covers the screen puts the break off.
class ZTL_Treadmill_AdsBreak : public Component {
 public:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void OnInterstitialComplete() { _elapsedTime = 0; }

  float _elapsedTime = 0;  // seconds trained since the last one
  float _retryIn = 0;      // seconds, while it is due and no ad may be shown
};

}  // namespace Game
