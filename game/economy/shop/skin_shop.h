/*
 * Declares a skin list panel and its cells. The panel's _selected is what the picture, the buttons
 * and the click handlers work from, while each cell holds its own skin and redraws itself from
 * events. OnStart builds the cells through Init, and OnDestroy cancels a scroll still waiting for
 * the next frame.
 */
#pragma once

#include "base/core/components/ui_button_base.h"
#include "engine/core/cancel_token.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/character/item/item_events.h"
#include "game/character/skin/character_skin_asset.h"
#include "game/economy/economy_events.h"
#include "game/economy/shop/shop_types.h"

namespace Game {

// One skin of the list below.
class Shop_Skin_Item : public Parlex::UIButtonBase {
 public:
  void Init(const Shared<Character_Skin_Asset>& config);
  const Shared<Character_Skin_Asset>& Config() const { return _config; }

  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void Button_OnClick() override;

 private:
  void OnSelected(const Event_Shop_Skin_Item_Selected* event);
  void OnSkinEquip(const Event_Character_Skin_Equip* event);
  void UpdateGUI();

  Ref<SceneObject> _frameSelected, _frameEquipped, _frameLocked, _frameUnlocked, _goLock;
  Ref<Image> _imgThumbnail;
  Ref<::Text> _txtName;
  Shared<Character_Skin_Asset> _config;
};

// The shop hub's skins, a large picture of the selected one, and what can be done with it.
class Shop_Skin : public Component {
 public:
  // Passing false leaves the scrolling to the caller, as Init does.
  void SelectEquipped(bool scroll);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override { Init(); }
  void OnEnable() override;
  void OnDestroy() override { _cancelToken.Cancel(); }

 private:
  void Init();
  void ScrollToSelected();
  void UpdateAction();
  void OnContentActivated(Shop_All_Type type);
  void OnSelected(const Event_Shop_Skin_Item_Selected* event);
  void OnAdsClick();
  void OnDailyLoginClick();
  void OnEquipClick();

  Ref<ScrollView> _scrollRect;
  Ref<Shop_Skin_Item> _itemPrefab;
  Ref<Image> _imgThumbnail;
  Ref<::Button> _btnUnlockAds, _btnDailyLoginGet;
  // If unset, OnCreate takes it from the gift button's children.
  Ref<::Text> _txtDailyLoginGet;
  Ref<::Button> _btnEquip;
  Ref<SceneObject> _btnEquipped;

  // Null until a selection event brings a skin; until then UpdateAction and the click handlers do
  // nothing.
  Shared<Character_Skin_Asset> _selected;
  std::vector<Ref<Shop_Skin_Item>> _items;
  CancelToken _cancelToken;
  // Set by Init even when there are no skins, since SelectEquipped copes with an empty list.
  bool _initialized = false;
};

}  // namespace Game
