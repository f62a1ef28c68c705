#pragma once

#include "base/core/components/config_asset.h"

namespace Game {

// Where cups are paid. Also what gems for an ad are worth, and the popups that offer them.
class Factory_Currency : public Parlex::ConfigAssetSingleton<Factory_Currency> {
 public:
  static Ref<SceneObject> MoreCupPopup() { return Loaded()._moreCupPopup; }
  static Ref<SceneObject> BreakAdsPopup() { return Loaded()._breakAdsPopup; }
  static int ReceiveMoreCupAmount() { return Loaded()._receiveMoreCupAmount; }
  static int ReceiveMoreCupBreakAds() { return Loaded()._receiveMoreCupBreakAds; }

  static void OpenMoreGemShop();
  // A break for ads is due. An offer that is open already becomes the break's.
  static void OpenCurrencyBreakAds();
  static void OpenCurrencyBreakAds(int overrideGemAmount);

  // Who has too few cups is told so, and shown the way to more.
  static bool CanPayCups(double price);
  static bool TryPayCups(double price);         // takes them
  static inline void (*ShowCupShop)() = [] {};  // the shop answers

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Currency>;
  static void OpenBreak();

  Ref<SceneObject> _moreCupPopup, _breakAdsPopup;
  int _receiveMoreCupAmount = 100, _receiveMoreCupBreakAds = 100;
};

}  // namespace Game
