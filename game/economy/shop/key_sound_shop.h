/*
 * Adapts the shared shop list and its row to key sounds. The panel names its tab and makes the
 * rows, and a row answers questions about ownership, price and equipment from its key asset. Init
 * has to come before any of these questions, because they use the asset without a null check.
 */
#pragma once

#include "game/economy/shop/shop_list.h"
#include "game/key_field/zoomtile_key_asset.h"

namespace Game {

struct Event_ZTL_Key_Equip;
class Shop_Sound_Item;

// The shop hub's key sounds.
class Shop_Sound_Content : public Shop_List {
 public:
  void Describe(Fields& fields) override;

 protected:
  Shop_All_Type Tab() const override { return Shop_All_Type::Sound; }
  void MakeRows() override;

 private:
  Ref<Shop_Sound_Item> _itemPrefab;
};

// One key sound. Putting it on plays it.
class Shop_Sound_Item : public Shop_List_Row {
 public:
  void Init(const Shared<ZTL_Key_Asset>& config, const Ref<Shop_Sound_Content>& owner);
  bool IsEquipped() const override { return _config->IsEquipped(); }
  void ShowPreview() override;

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 protected:
  bool IsUnlocked() const override { return _config->IsUnlocked(); }
  bool IsDailyLoginOnly() const override { return _config->IsDailyLoginOnly(); }
  Shared<Asset> Thing() const override { return _config; }
  // A negative price hides the unlock button, so the key cannot be bought with cups.
  double Price() const override { return _config->Price(); }
  void OnBought() override;
  void OnEquipClick() override;
  void OnPreviewClick() override;

 private:
  // The event's content is ignored: the row asks its own key again, so the result is right
  // whichever key was put on.
  void OnKeyEquip(const Event_ZTL_Key_Equip*) { UpdateButton(); }

  Ref<Image> _thumbnail;
  Shared<ZTL_Key_Asset> _config;
};

}  // namespace Game
