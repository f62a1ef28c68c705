#pragma once

#include "base/core/components/ui_button_base.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/economy/economy_events.h"

namespace Game {

// One cell of the lists below: a boost that the player owns, or an empty place.
class Shop_Boost_Item : public Component {
 public:
  using Action = void (*)(const std::string& uuid);

  // No item: an empty cell.
  void Init(const Shop_Boost_Item_Data* data, Action onClick);
  const std::string& UUID() const { return _uuid; }  // empty for an empty cell

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void HandleClick();

  Ref<SceneObject> _root;
  Ref<Image> _frame, _thumbnail;
  Ref<::Text> _txtBoost;
  Ref<SceneObject> _goEquipped, _newDot;
  Shared<Sprite> _frameEmpty;
  Ref<::Button> _button;
  std::string _uuid;
  Action _onClick = nullptr;
};

// A list of cells that follows what the player owns and wears while the list is visible.
class Shop_Boost_UI_List : public Component {
 public:
  virtual void Refresh() = 0;

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  void ShowCells(size_t count);  // made when first needed, then only hidden

  Ref<ScrollView> _scrollRect;
  Ref<::Text> _txtTitle;
  Ref<Shop_Boost_Item> _itemPrefab;
  std::vector<Ref<Shop_Boost_Item>> _items;

 private:
  void OnItemPurchased(const Event_Shop_Boost_Item_Purchased*) { Refresh(); }
  void OnEquipped(const Event_Shop_Boost_Equipped*) { Refresh(); }
};

// What is owned and not worn, the strongest first. A tap puts it on.
class Shop_Boost_UI_Owned : public Shop_Boost_UI_List {
 public:
  void Refresh() override;
};

// What is worn, one cell for each place. A tap takes it off.
class Shop_Boost_UI_Equipped : public Shop_Boost_UI_List {
 public:
  void Refresh() override;
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  Ref<::Button> _btnUnequipAll, _btnEquipBest;
};

// Opens the boost shop on the owned boosts. A dot shows that one could be put on.
class Shop_Boost_Inventory_Button : public Parlex::UIButtonBase {
 public:
  void Describe(Fields& fields) override;

 protected:
  void Tick() override;
  void Button_OnClick() override;

 private:
  Ref<SceneObject> _notify;
  bool _lastNotificationState = false;
};

}  // namespace Game
