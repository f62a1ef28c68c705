#pragma once

#include "base/core/components/config_asset.h"
#include "engine/scene/scene_object.h"

namespace Game {

// Payments in cups, the gems that an ad is worth, and the popups that offer both.
class Factory_Currency : public Parlex::ConfigAssetSingleton<Factory_Currency> {
 public:
  static Ref<SceneObject> MoreCupPopup() { return Loaded()._moreCupPopup; }
  static Ref<SceneObject> BreakAdsPopup() { return Loaded()._breakAdsPopup; }
  static int ReceiveMoreCupAmount() { return Loaded()._receiveMoreCupAmount; }
  static int ReceiveMoreCupBreakAds() { return Loaded()._receiveMoreCupBreakAds; }

  static void OpenMoreGemShop();
  // Call this when a break for ads is due. An offer that is open already then counts as the
  // break's.
  static void OpenCurrencyBreakAds();
  static void OpenCurrencyBreakAds(int overrideGemAmount);

  // If the player has too few cups, says so and shows the way to more.
  static bool CanPayCups(double price);
  static bool TryPayCups(double price);         // also takes the cups
  static inline void (*ShowCupShop)() = [] {};  // set by the shop

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Currency>;
  static void OpenBreak();

  Ref<SceneObject> _moreCupPopup, _breakAdsPopup;
  int _receiveMoreCupAmount = 100, _receiveMoreCupBreakAds = 100;
};

}  // namespace Game
