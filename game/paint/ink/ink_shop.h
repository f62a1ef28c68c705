/*
 * Splits the shop into a list, which creates the rows, and rows that each look after one ink and
 * refresh themselves on events.
 */
#pragma once

#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/paint/ink/ink_asset.h"
#include "game/presentation/ui/ui_button.h"

namespace Game {

// Lists all inks.
class PKB_Ink_Shop : public Component {
 public:
  const Ref<ScrollView>& ScrollRect() const { return _scrollRect; }

  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  Ref<ScrollView> _scrollRect;
  Ref<SceneObject> _itemPrefab;  // a template with a PKB_Ink_Shop_Item
};

// One ink: to buy, to use, or in use.
class PKB_Ink_Shop_Item : public Component {
 public:
  void Init(const Ref<PKB_Ink_Shop>& shop, const Shared<PKB_Ink_Asset>& ink);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;

 private:
  void OnMoneyChanged(const double&) { UpdateButton(); }
  // Reaches each row, so the ink that was in use loses its mark as the new one gains it.
  void OnInkEquipped(const std::string&) { UpdateButton(); }
  void OnUnlock();
  void OnEquip();
  void UpdateGUI();
  void UpdateButton();

  Ref<Image> _frame, _icon;
  Ref<::Text> _txtName, _txtStep, _txtPrice;
  Ref<UI_Button> _btnUnlock, _btnEquip;
  Ref<SceneObject> _goEquipped;

  // Null until Init. The click handlers use it without a check, so Init has to come before a
  // click.
  Shared<PKB_Ink_Asset> _config;
  Ref<PKB_Ink_Shop> _shop;
};

}  // namespace Game
