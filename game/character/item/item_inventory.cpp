/*
 * Lists the unlocked skins and items in a popup and equips the one that is clicked. OnStart()
 * makes one entry for each and hands it its asset through Init(). A click only calls Equip() on
 * the asset. The marks follow from the events that come back over the StaticBus, upon which each
 * entry works out anew whether it is in use. So a change made elsewhere shows up here as well.
 */
#include "game/character/item/item_inventory.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/type_registry.h"
#include "game/character/character_extensions.h"
#include "game/character/item/factory_item.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/character/skin/factory_character.h"
#include "game/presentation/localize/factory_localize.h"

namespace Game {

REGISTER_TYPE(Item_Inventory, "Game.Item_Inventory", Component);
REGISTER_TYPE(Item_Inventory_Selection, "Game.Item_Inventory_Selection", Parlex::UIButtonBase);

using Parlex::StaticBus;

// ---- The popup

void Item_Inventory::Describe(Fields& fields) {
  fields("_scrollRect", _scrollRect);
  fields("_itemPrefab", _itemPrefab);
  fields("_popup", _popup);
}

const Ref<Parlex::Popup>& Item_Inventory::Popup() {
  // Looked up on the same object at the first call if the field was left empty.
  if (!_popup) _popup = Get<Parlex::Popup>();
  return _popup;
}

void Item_Inventory::OnCreate() {
  StaticBus<Event_Character_Dead>::Subscribe(this, &Item_Inventory::OnCharacterDead);
}

void Item_Inventory::OnStart() {
  // Generic, so that the type of the asset picks the matching Init(). The prefab must have an
  // Item_Inventory_Selection on its root, as nothing checks for it.
  auto list = [this](const auto& asset) {
    Ref<SceneObject> entry = ExtensionsGameObject::Create(_itemPrefab, _scrollRect->Content());
    entry->Get<Item_Inventory_Selection>()->Init(asset);
  };
  // Skins are added before items. Nothing adds entries later, so an unlock after this point
  // doesn't show in this list.
  for (const Shared<Character_Skin_Asset>& skin : Factory_Character::SkinOddball())
    if (skin && skin->IsUnlocked()) list(skin);
  for (const Shared<Item_Asset>& item : Factory_Item::Configs())
    if (item && item->IsUnlocked()) list(item);
}

void Item_Inventory::OnCharacterDead(const Event_Character_Dead* event) {
  // Deaths of NPCs arrive here too and mustn't close the player's popup.
  if (event->character && event->character->IsPlayer()) Popup()->Close();
}

// ---- One entry

void Item_Inventory_Selection::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_imgFrame", _imgFrame);
  fields("_thumbnail", _thumbnail);
  fields("_txtName", _txtName);
  fields("_goEquipped", _goEquipped);
  fields("_itemAsset", _itemAsset);
  fields("_skinAsset", _skinAsset);
}

void Item_Inventory_Selection::OnCreate() {
  UIButtonBase::OnCreate();
  // Both events matter to each entry: putting on an Oddball skin also takes the mark off the item
  // in the slot.
  StaticBus<Event_Item_Equipped>::Subscribe(this, &Item_Inventory_Selection::OnItemEquipped);
  StaticBus<Event_Character_Skin_Equip>::Subscribe(this, &Item_Inventory_Selection::OnSkinEquipped);
}

void Item_Inventory_Selection::Init(const Shared<Character_Skin_Asset>& skin) {
  _skinAsset = skin;
  UpdateGUI();
}
void Item_Inventory_Selection::Init(const Shared<Item_Asset>& item) {
  _itemAsset = item;
  UpdateGUI();
}

void Item_Inventory_Selection::UpdateGUI() {
  // An item is shown by its info. Without one, and without a skin, the picture and name stay as
  // they are in the prefab.
  Shared<Item_Info> info = _itemAsset ? _itemAsset->BaseInfo() : nullptr;
  if (info) {
    _thumbnail->SetSprite(info->Thumbnail());
    _txtName->SetContent(Factory_Localize::Get(info->Name()));
    _imgFrame->SetSprite(Factory_Item::Get(info->Rank()));
  } else if (_skinAsset) {
    _thumbnail->SetSprite(_skinAsset->Thumbnail());
    _txtName->SetContent(Factory_Localize::Get(_skinAsset->SkinName()));
    // Skins are given the frame of the highest-sounding rank by choice here, not by a rank of
    // their own.
    _imgFrame->SetSprite(Factory_Item::Get(Item_Rank::Legend));
  }
  UpdateEquippedStatus();
}

bool Item_Inventory_Selection::IsInUse() const {
  if (_skinAsset) return _skinAsset->IsEquipped();
  // An item's ID can stay in its slot while an Oddball skin is worn. IsEquipped() is then true,
  // but the item isn't in use and gets no mark.
  Shared<Character_Skin_Asset> worn = Factory_Character::GetEquipped();
  return _itemAsset && _itemAsset->IsEquipped() &&
         !(worn && worn->Type() == Character_Skin_Type::Oddball);
}

void Item_Inventory_Selection::UpdateEquippedStatus() {
  if (_goEquipped) _goEquipped->SetActive(IsInUse());
}

void Item_Inventory_Selection::FollowPlayer(const Ref<Character>& character) {
  Ref<Player> player = GameStatic::Player();
  // The events are posted for characters in general, so those that aren't the player's are passed
  // over.
  if (player && Character_Extensions::Is(player->Character(), character)) UpdateEquippedStatus();
}

void Item_Inventory_Selection::Button_OnClick() {
  // Checked again on each click, because a lent item may have been taken back since the entry was
  // made.
  if (_skinAsset && _skinAsset->IsUnlocked()) _skinAsset->Equip();
  if (_itemAsset && _itemAsset->IsUnlocked()) _itemAsset->Equip();
}

}  // namespace Game
