#pragma once

#include "engine/core/cancel_token.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/economy/shop/shop_types.h"

class Button;
class Text;

namespace Game {

class Shop_List_Row;

// A panel of the shop hub with a list of things of which the player wears one. One row is
// selected; whenever the panel is shown, that is the row of the worn thing.
class Shop_List : public Component {
 public:
  virtual void Select(const Ref<Shop_List_Row>& row, bool scroll);
  void SelectEquipped(bool scroll);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnEnable() override;
  void OnDestroy() override;

 protected:
  virtual Shop_All_Type Tab() const = 0;
  virtual void MakeRows() = 0;
  Transform* RowParent() const { return _scrollRect->Content().Get(); }
  void AddRow(const Ref<Shop_List_Row>& row) { _items.push_back(row); }

 private:
  void OnContentActivated(Shop_All_Type type);

  Ref<ScrollView> _scrollRect;
  std::vector<Ref<Shop_List_Row>> _items;
  Ref<Shop_List_Row> _selected;
  bool _initialized = false;
  CancelToken _cancelToken;
};

// One thing of such a list: bought for cups or given by the daily login, then put on.
class Shop_List_Row : public Component {
 public:
  virtual bool IsEquipped() const = 0;
  virtual void ShowPreview() = 0;
  void SetOutline(bool isShown);
  void UpdateButton();

  void OnCreate() override;
  void OnStart() override;

 protected:
  virtual bool IsUnlocked() const = 0;
  virtual bool IsDailyLoginOnly() const = 0;
  virtual Shared<Asset> Thing() const = 0;
  virtual double Price() const = 0;  // cups; below 0 it is not for sale
  virtual void OnBought() = 0;       // called once the cups are paid
  virtual void OnEquipClick() = 0;
  virtual void OnPreviewClick() { SelectThis(); }

  void SetList(const Ref<Shop_List>& list) { _owner = list; }

  Ref<Image> _frame, _pricePlate;
  Ref<::Text> _txtName, _txtPrice;
  Ref<::Button> _btnPreview, _btnUnlock, _btnEquip, _btnEquipped, _btnDailyLoginGet;
  Ref<::Text> _txtDailyLoginGet;
  Ref<SceneObject> _selectionOutline;

 private:
  void OnCupsChanged(const double&) { UpdateButton(); }
  void SelectThis();
  void OnUnlockClick();
  void OnDailyLoginClick();

  Ref<Shop_List> _owner;
};

}  // namespace Game
