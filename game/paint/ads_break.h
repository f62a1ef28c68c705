#pragma once

#include "engine/text/text.h"
#include "engine/ui/button.h"

namespace Parlex {
class Popup;
}

namespace Game {

// Interrupts the painting with an offer at regular intervals, once the tutorial is done. Any
// interstitial restarts the wait.
class PKB_AdsBreak : public Component {
 public:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void OnInterstitialComplete() { _elapsedTime = 0; }

  float _elapsedTime = 0;  // seconds since the last offer or interstitial
};

// The offer: luck for a rewarded ad. A player who closes it sees another ad instead.
class PKB_AdsBreak_MoreLuck : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnGet();

  Ref<::Text> _txtUpgrade;
  Ref<Button> _btnGet, _btnClose;
  Ref<Parlex::Popup> _popup;
  bool _isTaken = false;
};

}  // namespace Game
