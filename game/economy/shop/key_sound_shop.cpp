/*
 * Fills the hub's sound panel with one row for each key of the keyboard settings, and lets a row
 * sell, equip and play its key. The shared list code handles selection, payment and the state of
 * the buttons, while the rows here add what is special to keys. A preview sounds on a preview
 * click and after equipping.
 */
#include "game/economy/shop/key_sound_shop.h"

#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "game/economy/shop/key_sound_preview.h"
#include "game/key_field/factory_keyboard.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/shell/analytics/log_helper.h"

namespace Game {

REGISTER_TYPE(Shop_Sound_Content, "Game.Shop_Sound_Content", Component);
REGISTER_TYPE(Shop_Sound_Item, "Game.Shop_Sound_Item", Component);

void Shop_Sound_Content::Describe(Fields& fields) {
  Shop_List::Describe(fields);
  fields("_itemPrefab", _itemPrefab);
}

void Shop_Sound_Content::MakeRows() {
  for (const Shared<ZTL_Key_Asset>& key : Factory_Keyboard::Keys()) {
    Ref<Shop_Sound_Item> row = Clone(_itemPrefab, {.parent = RowParent()});
    // Init gives the row its key, which IsEquipped and the price read without a check, so it must
    // run before the list asks the row anything.
    row->Init(key, this);
    AddRow(row);
  }
}

void Shop_Sound_Item::Describe(Fields& fields) {
  fields("_txtName", _txtName);
  fields("_thumbnail", _thumbnail);
  fields("_frame", _frame);
  fields("_btnPreview", _btnPreview);
  fields("_btnEquip", _btnEquip);
  fields("_btnEquipped", _btnEquipped);
  fields("_btnUnlock", _btnUnlock);
  // The name in the data differs from the field's name, so a rename of the field must leave this
  // string as it is.
  fields("_txtUnlockPrice", _txtPrice);
  fields("_pricePlate", _pricePlate);
  fields("_btnDailyLoginGet", _btnDailyLoginGet);
  fields("_txtDailyLoginGet", _txtDailyLoginGet);
  fields("_selectionOutline", _selectionOutline);
}

void Shop_Sound_Item::OnCreate() {
  Shop_List_Row::OnCreate();
  // Each row listens, so the row whose key has just been replaced can swap its button too, not
  // only the one that was clicked.
  Parlex::StaticBus<Event_ZTL_Key_Equip>::Subscribe(this, &Shop_Sound_Item::OnKeyEquip);
}

// The preview is shared by all rows, so the end of one row also silences a preview that another
// one started.
void Shop_Sound_Item::OnDestroy() { ZTL_Key_SoundPreview::Stop(); }

void Shop_Sound_Item::Init(const Shared<ZTL_Key_Asset>& config,
                           const Ref<Shop_Sound_Content>& owner) {
  _config = config;
  SetList(owner);
  // Without a sprite in the key, the image keeps the one from the prefab.
  if (_frame && config->Frame()) _frame->SetSprite(config->Frame());
  if (_thumbnail && config->Thumbnail()) _thumbnail->SetSprite(config->Thumbnail());
  _txtName->SetContent(Factory_Localize::Get(config->KeyName()));
  UpdateButton();
  SetOutline(false);
}

void Shop_Sound_Item::ShowPreview() { ZTL_Key_SoundPreview::Play(_config); }

void Shop_Sound_Item::OnPreviewClick() {
  Shop_List_Row::OnPreviewClick();
  ShowPreview();
}

// Called once the cups are paid, so it unlocks without checking the price again.
void Shop_Sound_Item::OnBought() {
  _config->Unlock();
  LogHelper::ZoomtileKeyPurchased(_config->KeyName());
}

void Shop_Sound_Item::OnEquipClick() {
  _config->Equip();
  ShowPreview();
}

}  // namespace Game
