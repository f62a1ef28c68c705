#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "game/economy/shop/shop_stand.h"

namespace Parlex {
class Popup;
}

namespace Game {

// What a stand offers, and the way to get it: for an ad, for cups, or for nothing. It belongs to
// the player at once and is put on when the popup has closed.
class Shop_Stand_UI : public Parlex::MonoSingleton<Shop_Stand_UI> {
 public:
  Event<> EventClaimClick;  // a free offer is taken

  void Init(const Ref<Shop_Stand>& stand, const Shared<Shop_Stand_Asset>& config);
  bool IsItemClaimed() const { return _config && _config->IsClaimed(); }

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void OnAdsClick();
  void OnCurrencyClick();
  void OnGetClick();
  void OnCloseClick();
  void CloseAndPutOn();
  void SetTakeable(bool isTakeable);
  void ShowWhetherPayable(const double& cups);
  std::string FreeTimeText() const;

  Ref<::Text> _txtName;
  Ref<Image> _thumbnail;
  Ref<::Button> _btnUnlockAds, _btnUnlockCurrency, _btnGet;
  Ref<::Text> _txtFreeTime, _txtPrice;
  Ref<::Button> _btnClose;

  Shared<Shop_Stand_Asset> _config;
  Ref<Shop_Stand> _stand;
  Ref<Parlex::Popup> _popup;
  bool _isDone = false;  // decided, or an ad is on the screen
};

}  // namespace Game
