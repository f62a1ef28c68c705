/*
 * Fills the popup of a stand and carries out the player's choice. Init picks the buttons from the
 * unlock type and from whether the thing is owned, and OnUpdate then follows the stand's
 * countdown. The three ways to get the thing end alike: it is unlocked at once, the popup closes,
 * and the thing is put on after that. One flag, _isDone, blocks further choices once one is made
 * or while an ad is pending.
 */
#include "game/economy/shop/shop_stand_ui.h"

#include <cstdio>

#include "base/ui/popup/popup.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "game/character/item/item_static.h"
#include "game/character/skin/factory_character.h"
#include "game/presentation/config/factory_audio.h"
#include "game/presentation/config/factory_config.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
#include "game/presentation/localize/localize_text.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/analytics/log_helper.h"
#include "game/shell/factory_currency.h"
#include "game/shell/save/data_currency.h"

namespace Game {

REGISTER_TYPE(Shop_Stand_UI, "Game.Shop_Stand_UI", Parlex::MonoBase);

using Offer = Shared<Shop_Stand_Asset>;
using Parlex::UINotificationText;

// An item is simply unlocked. A skin that is owned already returns early, so no second purchase is
// logged for it.
static void Own(const Offer& offer) {
  if (offer->Type() == Shop_Stand_Type::Item) return offer->Item()->Unlock();
  if (offer->Skin()->IsUnlocked()) return;
  LogHelper::LogSkinPurchase(offer->Skin()->SkinName());
  offer->Skin()->UnlockOnly();
}

static void PutOn(const Offer& offer) {
  if (offer->Type() == Shop_Stand_Type::Item)
    offer->Item()->Equip();
  else
    offer->Skin()->Equip();
}

// A monster can hold no item and is taken off for one, but it rides the carpet.
static bool IsOn(const Offer& offer) {
  if (offer->Type() == Shop_Stand_Type::Skin) return offer->Skin()->IsEquipped();
  const Shared<Character_Skin_Asset> skin = Factory_Character::GetEquipped();
  const bool isMonster = skin && skin->Type() == Character_Skin_Type::Oddball;
  return offer->Item()->IsEquipped() && (!isMonster || offer->Item()->Type() == Item_Type::Carpet);
}

void Shop_Stand_UI::Describe(Fields& fields) {
  fields("_txtName", _txtName);
  fields("_thumbnail", _thumbnail);
  fields("_btnUnlockAds", _btnUnlockAds);
  fields("_btnUnlockCurrency", _btnUnlockCurrency);
  fields("_btnGet", _btnGet);
  fields("_txtFreeTime", _txtFreeTime);
  fields("_txtPrice", _txtPrice);
  fields("_btnClose", _btnClose);
}

void Shop_Stand_UI::OnCreate() {
  MonoSingleton::OnCreate();
  _popup = GetInParents<Parlex::Popup>(true);
  _btnUnlockAds->clicked.Add(this, &Shop_Stand_UI::OnAdsClick);
  _btnUnlockCurrency->clicked.Add(this, &Shop_Stand_UI::OnCurrencyClick);
  _btnGet->clicked.Add(this, &Shop_Stand_UI::OnGetClick);
  _btnClose->clicked.Add(this, &Shop_Stand_UI::OnCloseClick);
  // This can fire before Init has supplied a config, which is why the handler checks for one.
  Data_Currency::Cup().OnValueChanged.Add(this, &Shop_Stand_UI::ShowWhetherPayable);
}

// ---- What it shows

static void SetGrey(const Ref<::Button>& button, bool isGrey) {
  if (Ref<Image> image = button->Get<Image>())
    image->SetMaterial(isGrey ? Factory_Config::MaterialGrayScale() : nullptr);
}

// Shows the offer as it stands now. Without a thing on offer the widgets stay as the prefab has
// them.
void Shop_Stand_UI::Init(const Ref<Shop_Stand>& stand, const Offer& config) {
  _config = config;
  _stand = stand;
  if (!_config || !_config->HasOffer()) return;
  if (_config->Type() == Shop_Stand_Type::Skin) {
    _txtName->SetContent(Factory_Localize::Get(_config->Skin()->SkinName()));
    _thumbnail->SetSprite(_config->Skin()->Thumbnail());
  } else {
    _txtName->SetContent(Factory_Localize::Get(_config->Item()->ID()));
    _thumbnail->SetSprite(_config->Item()->Thumbnail());
    // This notice lasts for an offer that is neither claimed nor timed. For the others OnUpdate
    // writes the countdown or the claim into the same text.
    if (!Item_Static::CanPlayerHold(*_config->Item()))
      _txtFreeTime->SetContent(GameConstants::MsgWeaponElsewhere());
  }
  const Unlock_Type way = _config->UnlockType();
  const bool isOwned = IsItemClaimed(), isOn = isOwned && IsOn(_config);
  _btnUnlockAds->Owner().SetActive(way == Unlock_Type::Ads && !isOwned);
  _btnUnlockCurrency->Owner().SetActive(way == Unlock_Type::Currency && !isOwned);
  // An owned thing leaves just this button, whatever the unlock type, so that it can be put on
  // again. A skin for cups thus shows the buy button before the purchase and this one after it.
  _btnGet->Owner().SetActive(way == Unlock_Type::Free || _config->IsTimed() || isOwned);
  if (Ref<Localize_Text> text = isOwned ? _btnGet->GetInChildren<Localize_Text>() : nullptr)
    text->SetKey(isOn ? LocalizeKey::ButtonEquipped : LocalizeKey::ButtonEquip);
  // The subscription reports changes of the balance, so the present balance has to be shown by
  // hand.
  ShowWhetherPayable(Data_Currency::Cup().Value());
  _txtPrice->SetContent(std::to_string(_config->Price()));
  // An owned thing can be taken unless it is worn already. One that is not owned has to wait until
  // the stand gives it for free.
  SetTakeable(isOwned ? !isOn : _stand->IsFreeAvailable());
}

void Shop_Stand_UI::ShowWhetherPayable(const double& cups) {
  // Greys the button but leaves it clickable, so a click without enough cups still reaches the
  // payment.
  if (_config) SetGrey(_btnUnlockCurrency, cups < _config->Price());
}

void Shop_Stand_UI::SetTakeable(bool isTakeable) {
  _btnGet->SetInteractable(isTakeable);
  SetGrey(_btnGet, !isTakeable);
}

// Rewrites the text each frame for claimed or timed offers. The button is touched only when the
// free state has changed, and not at all for an owned thing, whose state Init has set.
void Shop_Stand_UI::OnUpdate() {
  if (!_config || !_stand) return;
  if (!IsItemClaimed() && !_config->IsTimed()) return;
  _txtFreeTime->SetContent(FreeTimeText());
  bool isFree = _stand->IsFreeAvailable();
  if (!IsItemClaimed() && _btnGet->IsInteractable() != isFree) SetTakeable(isFree);
}

std::string Shop_Stand_UI::FreeTimeText() const {
  if (IsItemClaimed()) return Factory_Localize::Get("Claimed!");
  if (_stand->IsFreeAvailable()) return Factory_Localize::Get(LocalizeKey::ButtonFree);
  // Rounds up, so that "00:00s" doesn't show while there is still a fraction to wait: 75.2 seconds
  // become 76 and read "01:16s".
  int seconds = static_cast<int>(std::ceil(_stand->GetSecondsUntilNextFree()));
  char text[32];
  std::snprintf(text, sizeof text, "%02d:%02ds", seconds / 60, seconds % 60);
  return text;
}

// ---- The ways to get it

void Shop_Stand_UI::CloseAndPutOn() {
  _popup->OnCloseEnd.Add(nullptr, [offer = _config] { PutOn(offer); });
  _popup->Close();
}

void Shop_Stand_UI::OnAdsClick() {
  if (_isDone || !_config->HasOffer() || IsItemClaimed()) return;
  // Set before the ad is asked for, so a second tap can't ask again. A failed ad clears it, and
  // the player may try once more.
  _isDone = true;
  bool isItem = _config->Type() == Shop_Stand_Type::Item;
  // The callback can come after the popup has gone. It therefore holds a reference it can test and
  // its own copy of the offer, and an earned reward is given either way.
  AdsHelper::ShowRewarded(
      [view = Ref<Shop_Stand_UI>(this), offer = _config](bool isEarned) {
        if (!isEarned) {
          if (view) view->_isDone = false;
          return UINotificationText::Push(GameConstants::MsgWatchAdsFail());
        }
        Parlex::Audio::AudioManager::Play(Factory_Audio::SfxItemPurchased());
        Own(offer);
        if (!view) return PutOn(offer);  // the popup was closed while the ad ran
        view->CloseAndPutOn();
      },
      isItem ? AdsPlacement::Shop_Stand_Item_Unlock : AdsPlacement::Shop_Stand_Skin_Unlock);
}

void Shop_Stand_UI::OnCurrencyClick() {
  if (_isDone || !_config->HasOffer() || IsItemClaimed()) return;
  // A failed payment leaves _isDone unset, so the same popup can be used again once the player has
  // more cups.
  if (!Factory_Currency::TryPayCups(_config->Price())) return;
  _isDone = true;
  Parlex::Audio::AudioManager::Play(Factory_Audio::SfxItemPurchased());
  if (_config->Type() == Shop_Stand_Type::Item)
    LogHelper::LogShopStandPurchaseItem(_config->Item()->ID());
  else
    LogHelper::LogShopStandPurchaseSkin(_config->Skin()->ID());
  // Ownership comes before closing, so what was paid for belongs to the player even while the
  // popup is still on its way out.
  Own(_config);
  CloseAndPutOn();
}

// Serves two cases: an owned thing is only put on again, while a free one is claimed first.
void Shop_Stand_UI::OnGetClick() {
  if (_isDone || !_stand || !(IsItemClaimed() || _stand->IsFreeAvailable())) return;
  _isDone = true;
  if (IsItemClaimed()) return CloseAndPutOn();
  // Tells the stand to end its free seconds. This comes after the check above, which would fail
  // once they have ended.
  EventClaimClick.Raise();
  bool isItem = _config->Type() == Shop_Stand_Type::Item;
  if (isItem)
    LogHelper::LogShopStandFreeItem(_config->Item()->ID());
  else
    Parlex::Audio::AudioManager::Play(Factory_Audio::SfxItemPurchased());
  // A timed item is lent for this minigame and its unlock type is passed along. Free items without
  // a timer, and skins even from a timed stand, go through Own.
  if (isItem && _config->IsTimed()) {
    _config->Item()->UnlockThisMinigame();
    _config->Item()->UnlockByStandShop(_config->UnlockType());
  } else {
    Own(_config);
  }
  CloseAndPutOn();
}

void Shop_Stand_UI::OnCloseClick() { _popup->Close(); }

}  // namespace Game
