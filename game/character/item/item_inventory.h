#pragma once

#include "base/core/components/ui_button_base.h"
#include "base/ui/popup/popup.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/character/character_events.h"
#include "game/character/item/item_asset.h"
#include "game/character/item/item_events.h"
#include "game/character/skin/character_skin_asset.h"

namespace Game {

// A popup with everything that the player may hold: items, and skins with a weapon of their own.
// Its list is made when it opens.
class Item_Inventory : public Component {
 public:
  const Ref<Parlex::Popup>& Popup();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;

 private:
  void OnCharacterDead(const Event_Character_Dead* event);

  Ref<ScrollView> _scrollRect;
  Ref<SceneObject> _itemPrefab;  // with an Item_Inventory_Selection on its root
  Ref<Parlex::Popup> _popup;
};

// A skin or an item in the inventory. A click equips it.
class Item_Inventory_Selection : public Parlex::UIButtonBase {
 public:
  void Init(const Shared<Character_Skin_Asset>& skin);
  void Init(const Shared<Item_Asset>& item);
  void UpdateGUI();
  void UpdateEquippedStatus();

  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void Button_OnClick() override;

 private:
  void OnItemEquipped(const Event_Item_Equipped* event) { FollowPlayer(event->character); }
  void OnSkinEquipped(const Event_Character_Skin_Equip* event) { FollowPlayer(event->character); }
  void FollowPlayer(const Ref<Character>& character);
  bool IsInUse() const;

  Ref<Image> _imgFrame, _thumbnail;
  Ref<Text> _txtName;
  Ref<SceneObject> _goEquipped;
  Shared<Item_Asset> _itemAsset;
  Shared<Character_Skin_Asset> _skinAsset;
};

}  // namespace Game
