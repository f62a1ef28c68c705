#pragma once

#include <optional>

#include "base/core/components/mono_singleton.h"
#include "engine/ui/button.h"

class Text;

namespace Parlex {
class Popup;
}

namespace Game {

// Offers gems for watching an ad. A player who declines the offer of a break sees the break's ad.
class Currency_MoreCup : public Parlex::MonoSingleton<Currency_MoreCup> {
 public:
  static bool ForceShowBreakAds();  // an open offer then counts as the break's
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
