#pragma once

#include <optional>

#include "base/core/components/config_asset.h"
#include "base/core/components/mono_singleton.h"
#include "engine/ui/button.h"

class Text;

namespace Parlex {
class Popup;
}

namespace Game {

// What gems for an ad are worth, and the popups that offer them.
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

// Offers gems for watching an ad. Who declines the offer of a break sees the break's ad.
class Currency_MoreCup : public Parlex::MonoSingleton<Currency_MoreCup> {
 public:
  static bool ForceShowBreakAds();  // the open one counts as a break's
  static void SetForceShowBreakAds(bool force);
  static std::optional<int> OverrideGemAmount();
  static void SetOverrideGemAmount(std::optional<int> amount);

  int ResolveGemAmount() const;

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void OnGetClick();

  Ref<::Text> _txtCup;
  Ref<RectTransform> _icon;
  Ref<::Button> _btnClose, _btnGet;
  bool _isBreakAds = false;

  Ref<Parlex::Popup> _popup;
  bool _isAdAsked = false;  // one ad at a time, and none after the reward
  bool _isRewarded = false;
};

}  // namespace Game
