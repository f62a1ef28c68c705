#pragma once

#include "base/core/components/ui_button_base.h"
#include "base/core/optimize/collision_lookup.h"
#include "base/ui/popup/popup.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/character/i_character_collidable.h"
#include "game/economy/economy_events.h"
#include "game/economy/shop/boost_asset.h"
#include "game/economy/shop/shop_types.h"

class Canvas;

namespace Game {

// The place in a world where the boost shop is open: as long as the player stands there.
class Shop_Boost_Trigger : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  Ref<Parlex::Popup> _popup;
};

// A tab of the boost shop. Its template says what it shows and hides.
class Shop_Boost_UI_Tab : public Parlex::UIButtonBase {
 public:
  static Ref<Transform> ItemTabTarget();  // the tab of the owned boosts: bought ones fly there

  void SetSelected(bool isSelected);

  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void Button_OnClick() override;

 private:
  void OnTabSelected(const Event_Shop_Boost_Tab_Selected* event);
  void OnItemPurchased(const Event_Shop_Boost_Item_Purchased*) { ShowNewItemNotification(); }
  void OnEquipped(const Event_Shop_Boost_Equipped*) { RefreshExistingNotification(); }
  void RefreshExistingNotification();
  void ShowNewItemNotification();

  Shop_Boost_Tab_Type _tabType = Shop_Boost_Tab_Type::Shop;
  Shared<Sprite> _frameOn, _frameOff;
  AuthoredEvent<> _onSelected;
  Ref<SceneObject> _newDot;
  float _notifyDuration = 3;  // seconds that it pulses
  Tween _notifyTween;
  Vec3 _baseScale{1, 1, 1};
};

class Shop_Boost_UI_Purchase_Item;

// The boost stand: what it offers now, and when there is something new.
class Shop_Boost_UI_Purchase : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  void OnItemPurchased(const Event_Shop_Boost_Item_Purchased*) { RefreshRestockButton(); }
  void RefreshTimer();
  void RefreshRestockButton();
  void OnAdsRestockClick();

  Ref<ScrollView> _scrollRect;
  Ref<Shop_Boost_UI_Purchase_Item> _itemPrefab;
  Ref<::Text> _txtRestockTimer;
  Ref<::Button> _btnAdsRestock;
  Ref<::Text> _txtBtnAdsRestock;
};

// One offer of the boost stand.
class Shop_Boost_UI_Purchase_Item : public Component {
 public:
  void Init(int slotIndex);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnItemPurchased(const Event_Shop_Boost_Item_Purchased* event);
  void OnRestocked(const Event_Shop_Boost_Restocked*) { Refresh(); }
  void OnCupsChanged(const double&) { RefreshStock(); }
  int StockForPlayer() const;  // 0 for a player who owns as many as allowed
  void Refresh();
  void RefreshStock();
  void OnBuyClick();
  void PlayPurchaseAnimation();

  Ref<Image> _frame;
  Ref<::Text> _txtRarity, _txtName;
  Ref<Image> _icon;
  Ref<Transform> _itemTabTarget;
  Ref<Canvas> _flightCanvas;
  Ref<::Text> _txtBoost, _txtStock;
  Color _colorStockOutOfStock{1, 0, 0, 1};
  std::vector<Ref<Image>> _grayscaleImages;
  Ref<::Button> _btnUnlockTrophy;
  Ref<::Text> _txtTrophyPrice;

  int _slotIndex = 0;
  Shared<Shop_Boost_Asset> _config;
  Color _colorStockNormal, _colorTrophyPriceNormal;
};

}  // namespace Game
