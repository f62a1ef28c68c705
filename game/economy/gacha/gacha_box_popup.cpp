/*
 * Opens a single popup that lists the items of a box with their odds and sells a draw for gems. A
 * purchase draws, takes the gems, unlocks the item and posts the opening event; the popup hears
 * that event too, hides and locks itself, and comes back on the end event. Changes in gems or
 * unlocked items refresh the button, and each row updates its own picture.
 */
#include "game/economy/gacha/gacha_box_popup.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "game/character/character_events.h"
#include "game/presentation/config/factory_config.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/analytics/log_helper.h"
#include "game/shell/save/data_currency.h"

namespace Game {

REGISTER_TYPE(Factory_Gacha, "Game.Factory_Gacha", Asset);
REGISTER_TYPE(Gacha_Box_Popup, "Game.Gacha_Box_Popup", Parlex::MonoBase);
REGISTER_TYPE(Gacha_Box_Popup_Item, "Game.Gacha_Box_Popup_Item", Component);

using Parlex::StaticBus;

Ref<Gacha_Box_Popup> Factory_Gacha::OpenGachaBox(const Shared<Gacha_Box_Asset>& config) {
  const Ref<SceneObject>& model = Loaded()._popup;
  if (!model) {
    Log::Error("Factory_Gacha: Popup prefab is not assigned.");
    return {};
  }
  if (Gacha_Box_Popup::HasInstance()) return {};
  Ref<Parlex::Popup> made = Parlex::PopupManager::Create(model);
  if (!made) return {};
  Ref<Gacha_Box_Popup> popup = made->GetInChildren<Gacha_Box_Popup>(true);
  if (popup)
    popup->Init(config);
  else
    Log::Error("Factory_Gacha: Popup prefab does not have a Gacha_Box_Popup component.");
  return popup;
}

// ---- The popup

void Gacha_Box_Popup::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_scrollRect", _scrollRect);
  fields("_itemPrefab", _itemPrefab);
  fields("_btnGacha", _btnGacha);
  fields("_txtName", _txtName);
  fields("_txtPrice", _txtPrice);
  fields("_btnClose", _btnClose);
}

void Gacha_Box_Popup::OnCreate() {
  MonoSingleton::OnCreate();
  _popup = GetInParents<Parlex::Popup>(true);
  _btnGacha->clicked.Add(this, &Gacha_Box_Popup::OnGachaClick);
  _btnClose->clicked.Add(this, &Gacha_Box_Popup::OnCloseClick);
  StaticBus<Event_Gacha_Box_Open>::Subscribe(this, &Gacha_Box_Popup::OnOpen);
  StaticBus<Event_Gacha_Box_Open_End>::Subscribe(this, &Gacha_Box_Popup::OnOpenEnd);
  StaticBus<Event_Item_Unlocked>::Subscribe(this, &Gacha_Box_Popup::OnItemUnlocked);
  Data_Currency::Gem().OnValueChanged.Add(this, &Gacha_Box_Popup::OnGemsChanged);
}

// Adds a row for each item without clearing earlier rows, so call it once per popup. Rewards
// without an item get no row.
void Gacha_Box_Popup::Init(const Shared<Gacha_Box_Asset>& config) {
  _config = config;
  if (_txtName) _txtName->SetContent(Factory_Localize::Get(config->BoxName()));
  for (const Shared<Item_Asset>& item : config->Items())
    if (item)
      Clone(_itemPrefab, {.parent = _scrollRect->Content().Get()})
          ->Init(item, config->GetPercent(item));
  _txtPrice->SetContent(config->PriceText());
  UpdateGachaButton();
}

void Gacha_Box_Popup::UpdateGachaButton() {
  // Gem and unlock events are subscribed to in OnCreate and can arrive before Init has set the
  // box.
  if (!_config) return;
  const bool canPay = Data_Currency::Gem().Value() >= _config->Price();
  const bool holdsNew = _config->HoldsNew();
  _btnGacha->SetInteractable(canPay || !holdsNew);  // a press says that there is nothing new
  // The look and the click go by different rules: a player with enough gems who owns the whole box
  // sees a grey button that can still be pressed.
  if (Ref<Image> image = _btnGacha->Get<Image>())
    image->SetMaterial(canPay && holdsNew ? nullptr : Factory_Config::MaterialGrayScale());
}

void Gacha_Box_Popup::OnGachaClick() {
  using Parlex::UINotificationText;
  if (!_config->HoldsNew())
    return UINotificationText::Push(
        GameConstants::MsgReceiveOwned(Factory_Localize::Get(_config->BoxName())));
  Parlex::DataValue<double>& gems = Data_Currency::Gem();
  if (gems.Value() < _config->Price())
    return UINotificationText::Push(GameConstants::MsgNotEnoughGem());
  // Drawn before the gems are taken, so a box from which nothing can be drawn costs nothing.
  Shared<Item_Asset> item = _config->RollItem();
  if (!item) return Log::Warning("Gacha_Box_Popup: There is nothing in the box.", this);
  gems.SetValue(gems.Value() - _config->Price());
  // Must be read before Unlock, or the new item could already count as owned.
  bool isDuplicate = item->IsPermanentUnlocked();
  item->Unlock();
  // By now the item is paid for and unlocked, so the animation that follows has no say in what the
  // player gets.
  StaticBus<Event_Gacha_Box_Open>::Post(
      {.config = _config, .item = item, .isDuplicate = isDuplicate});
  LogHelper::LogBoxGacha(_config->BoxName());
}

// Locked while it waits: the back key would close it unseen, and the player could walk about.
void Gacha_Box_Popup::SetWaiting(bool isWaiting) {
  _root->SetActive(!isWaiting);
  _popup->SetLocked(isWaiting);
}

void Gacha_Box_Popup::OnCloseClick() { _popup->Close(); }

// ---- A row

void Gacha_Box_Popup_Item::Describe(Fields& fields) {
  fields("_thumbAnonymous", _thumbAnonymous);
  fields("_thumbnail", _thumbnail);
  fields("_txtPercent", _txtPercent);
  fields("_goAnonymous", _goAnonymous);
}

void Gacha_Box_Popup_Item::OnCreate() {
  StaticBus<Event_Item_Unlocked>::Subscribe(this, &Gacha_Box_Popup_Item::OnItemUnlocked);
}

// The shadow and the thumbnail get the same picture, so unlocking just swaps which object is
// active.
void Gacha_Box_Popup_Item::Init(const Shared<Item_Asset>& item, double percent) {
  _config = item;
  _thumbAnonymous->SetSprite(item->Thumbnail());
  _thumbnail->SetSprite(item->Thumbnail());
  _txtPercent->SetContent(NumberText::WithDecimals(percent, 2) + "%");
  UpdateLock();
}

void Gacha_Box_Popup_Item::OnItemUnlocked(const Event_Item_Unlocked* event) {
  // Each row hears each unlock and reacts to its own item; the first check covers events that come
  // before Init.
  if (_config && event->config == _config) UpdateLock();
}

// Exactly one of the two objects is active. This asks IsUnlocked, while the sale asks
// IsPermanentUnlocked, so a row may follow a different answer than the buy button.
void Gacha_Box_Popup_Item::UpdateLock() {
  _thumbnail->Owner().SetActive(_config->IsUnlocked());
  _goAnonymous->SetActive(!_config->IsUnlocked());
}

}  // namespace Game
