/*
 * Offers the selected treadmill to the player and turns a press into a training. OnUpdate follows
 * Offered() to place the button and hide the treadmill's own sign, while Refresh fills in price,
 * speed and state whenever the selection or the language changes. A press reserves a slot first,
 * then settles by ad, by cups or for free, and Settle either starts the training or gives the slot
 * back. The builder, separately, switches groups of treadmills on and off with timed events.
 */
#include "game/speed_course/stations/treadmill_button.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_font.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/factory_currency.h"
#include "game/speed_course/course_assets.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Treadmill_Button, "Game.ZTL_Treadmill_Button", UI_Button_Focus);
REGISTER_TYPE(ZTL_Treadmill_Builder, "Game.ZTL_Treadmill_Builder", Component);

using Parlex::UINotificationText;

void ZTL_Treadmill_Button::Describe(Fields& fields) {
  UI_Button_Focus::Describe(fields);
  fields("_goAds", _goAds);
  fields("_goRunState", _goRunState);
  fields("_goBuyState", _goBuyState);
  fields("_txtCupPrice", _txtCupPrice);
  fields("_txtRun", _txtRun);
  fields("_txtBuyRun", _txtBuyRun);
  fields("_txtSpeed", _txtSpeed);
}

void ZTL_Treadmill_Button::OnCreate() {
  UI_Button_Focus::OnCreate();
  // The fallback texts must be found before ShowTexts below, which fills them.
  if (!_txtRun && _goRunState) _txtRun = _goRunState->GetInChildren<::Text>(true);
  if (!_txtBuyRun && _goBuyState) _txtBuyRun = _goBuyState->GetInChildren<::Text>(true);
  ZTL_Static::Now().SelectedTreadmill.OnValueChanged.Add(this, &ZTL_Treadmill_Button::OnSelected);
  Locales::SelectedChanged().Add(this, &ZTL_Treadmill_Button::ShowTexts);
  ShowTexts();
}

void ZTL_Treadmill_Button::ShowTexts() {
  if (_txtRun) _txtRun->SetContent(GameConstants::MsgZtlRun());
  if (_txtBuyRun) _txtBuyRun->SetContent(GameConstants::MsgZtlRun());
  for (const Ref<::Text>& text : {_txtRun, _txtBuyRun, _txtCupPrice, _txtSpeed})
    Localize_Font::ApplyCurrentLocaleFont(text);
  // The speed text is localized too, and Refresh is what writes it.
  Refresh();
}

// The treadmill that the player stands at and can step on: none while the player trains, lies or is
// dead.
Ref<ZTL_Treadmill> ZTL_Treadmill_Button::Offered() {
  Ref<ZTL_Treadmill> treadmill = ZTL_Static::Now().SelectedTreadmill.Value();
  Ref<ZTL_Character> racer = ZTL_Character::Players();
  // The selection alone isn't enough: it stays set while the player trains, and the treadmill's
  // object may have been switched off.
  const bool isOffered = treadmill && treadmill->Owner().ActiveInHierarchy() && racer &&
                         racer->CurrentState() != ZTL_Character_State::AutoTraining &&
                         racer->Character()->IsAbleToAct();
  return isOffered ? treadmill : nullptr;
}

void ZTL_Treadmill_Button::OnUpdate() {
  Ref<ZTL_Treadmill> treadmill = Offered();
  SetFocus(treadmill ? treadmill->Focus() : nullptr);
  ReplaceSign(treadmill);
}

// The button says the speed, too: both together would cover each other.
void ZTL_Treadmill_Button::ReplaceSign(const Ref<ZTL_Treadmill>& treadmill) {
  if (treadmill == _withoutSign) return;
  // _withoutSign remembers whose sign is hidden, so that it comes back when the player moves to
  // another treadmill or none is offered. The comparison above keeps this to real changes, though
  // it is called on each update.
  if (_withoutSign) _withoutSign->SetSignActive(true);
  if (treadmill) treadmill->SetSignActive(false);
  _withoutSign = treadmill;
}

void ZTL_Treadmill_Button::Refresh() {
  // Reads the selection and not Offered(), so the contents are up to date before the button
  // appears. With nothing selected the old contents stay.
  Ref<ZTL_Treadmill> treadmill = ZTL_Static::Now().SelectedTreadmill.Value();
  if (!treadmill) return;
  // True only for a Cup treadmill that is still unpaid. One that costs an ad shows the run state
  // together with the ad mark.
  bool isDue = !treadmill->IsUnlocked();
  if (_goAds) _goAds->SetActive(treadmill->UnlockType() == ZTL_Treadmill_Unlock_Type::Reward);
  if (_goRunState) _goRunState->SetActive(!isDue);
  if (_goBuyState) _goBuyState->SetActive(isDue);
  if (_txtCupPrice)
    _txtCupPrice->SetContent(Factory_Localize_Number::Format(treadmill->CupPrice(), 2));
  if (_txtSpeed) _txtSpeed->SetContent(treadmill->SpeedText());
}

// Takes the slot now, so that nobody else gets it during an ad.
void ZTL_Treadmill_Button::Button_OnClick() {
  Ref<ZTL_Treadmill> treadmill = Offered();
  if (!treadmill) return;
  Ref<ZTL_Character> racer = ZTL_Character::Players();
  if (!treadmill->TryTakeSlot(racer->Character()))
    return UINotificationText::Push(GameConstants::MsgTreadmillNoSlot());
  // Has to be asked before IsUnlocked, which is true for this kind and would start the training
  // without an ad.
  if (treadmill->UnlockType() == ZTL_Treadmill_Unlock_Type::Reward) {
    AdsHelper::ShowRewarded(
        [treadmill, racer](bool isEarned) {
          if (!isEarned) UINotificationText::Push(GameConstants::MsgWatchAdsFail());
          // The ad takes time, and treadmill or racer may be gone when it ends.
          if (treadmill && racer) Settle(treadmill, racer, isEarned);
        },
        AdsPlacement::Zoomtile_Treadmill_VIP_Rewarded);
  } else {
    // Cups are only asked for while the kind is locked, so nobody pays twice.
    Settle(treadmill, racer, treadmill->IsUnlocked() || TryPurchase(treadmill));
  }
}

void ZTL_Treadmill_Button::Settle(const Ref<ZTL_Treadmill>& treadmill,
                                  const Ref<ZTL_Character>& racer, bool isPaid) {
  // Each path that took a slot has to end here, otherwise the slot stays occupied after a failed
  // ad or payment.
  if (isPaid)
    racer->EnterTreadmill(treadmill);
  else
    treadmill->ReleaseSlot(racer->Character());
}

bool ZTL_Treadmill_Button::TryPurchase(const Ref<ZTL_Treadmill>& treadmill) {
  // Pays before unlocking, so too few cups leave the save unchanged.
  if (!Factory_Currency::TryPayCups(treadmill->CupPrice())) return false;
  treadmill->Unlock();
  // The kind is now unlocked, so the button changes from the buy state to the run state.
  Refresh();
  return true;
}

// ---- Treadmills of events

void ZTL_Treadmill_Builder::OnCreate() {
  using Parlex::StaticBus;
  StaticBus<Event_ZTL_Event_Start>::Subscribe(this, &ZTL_Treadmill_Builder::OnEventStart);
  StaticBus<Event_ZTL_Event_End>::Subscribe(this, &ZTL_Treadmill_Builder::OnEventEnd);
  // Groups start hidden, whatever the scene has set, until an event brings them.
  HideAll();
}

void ZTL_Treadmill_Builder::HideAll() {
  for (const auto& [type, group] : _dictionary)
    if (group) group->SetActive(false);
}

void ZTL_Treadmill_Builder::OnEventStart(const Event_ZTL_Event_Start* event) {
  // Hides the group of an earlier event first, so at most the one for this type is shown. A type
  // without a group leaves all of them hidden.
  HideAll();
  auto group = _dictionary.find(event->event->Type());
  if (group != _dictionary.end() && group->second) group->second->SetActive(true);
}

}  // namespace Game
