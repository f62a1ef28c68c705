/*
 * Trades the player's progress for a higher rebirth level, and marks when that is affordable. Both
 * ways in, paying with money or watching an ad, end in DoRebirth, which changes the saved data,
 * saves it and then posts Event_PKB_Rebirth for others to react to. The popup and the marker share
 * Requirement, which depends on the current rebirth level, and both follow changes of money.
 */
#include "game/paint/rebirth_popup.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/paint_events.h"
#include "game/paint/paint_upgrade.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_helper.h"

namespace Game {

REGISTER_TYPE(PKB_Rebirth_Popup, "Game.PKB_Rebirth_Popup", Component);
REGISTER_TYPE(PKB_Rebirth_Notify, "Game.PKB_Rebirth_Notify", Component);

using Data = Data_PaintKeyboard;
using Factory = Factory_PaintKeyboard;
using Parlex::UINotificationText;

void PKB_Rebirth_Popup::Describe(Fields& fields) {
  fields("_txtWorkerBonus", _txtWorkerBonus);
  fields("_txtMoneyMultiplier", _txtMoneyMultiplier);
  fields("_progressText", _progressText);
  fields("_progressFill", _progressFill);
  fields("_btnRebirth", _btnRebirth);
  fields("_btnSkipRebirth", _btnSkipRebirth);
}

void PKB_Rebirth_Popup::OnCreate() {
  if (_btnRebirth) _btnRebirth->OnClick.Add(this, &PKB_Rebirth_Popup::OnRebirth);
  if (_btnSkipRebirth) _btnSkipRebirth->OnClick.Add(this, &PKB_Rebirth_Popup::OnSkip);
  PKB_Upgrade::Money().OnValueChanged.Add(this, &PKB_Rebirth_Popup::OnMoneyChanged);
  // The texts are composed in code, so a change of language has to rebuild them.
  Locales::SelectedChanged().Add(this, &PKB_Rebirth_Popup::UpdateUI);
}

double PKB_Rebirth_Popup::Requirement() {
  return Factory::RebirthRequirement(Data::RebirthLevel().Value());
}

void PKB_Rebirth_Popup::UpdateUI() {
  auto show = [](const Ref<::Text>& text, const std::string& content) {
    if (text) text->SetContent(content);
  };
  auto amount = [](double value) { return Factory_Localize_Number::CompactRounded(value, 2); };
  const double money = PKB_Upgrade::Money().Value(), required = Requirement();
  show(_txtWorkerBonus, GameConstants::MsgAddWorker(Factory::RebirthWorkerBonusPerLevel()));
  // Shows the multiplier the next rebirth would bring, hence the level plus one: at level 2 it
  // shows that of level 3.
  show(_txtMoneyMultiplier, GameConstants::MsgPaintRebirthMoneyMultiplier(
                                Factory::RebirthMoneyMultiplier(Data::RebirthLevel().Value() + 1)));
  show(_progressText, GameConstants::MsgPaintRebirthProgress(amount(money), amount(required)));
  if (_progressFill)
    _progressFill->SetFillAmount(required > 0 ? static_cast<float>(money / required) : 1);
  if (_btnRebirth) _btnRebirth->SetInteractable(required <= money);
}

void PKB_Rebirth_Popup::OnRebirth() {
  // Checks again at the click, so the reset cannot happen on too little money whatever state the
  // button is in.
  if (PKB_Upgrade::Money().Value() < Requirement()) return;
  DoRebirth(true);
  // The requirement has changed with the rebirth level, so what was drawn when the money dropped
  // is out of date.
  UpdateUI();
}

void PKB_Rebirth_Popup::OnSkip() {
  // The popup may be gone when the ad ends. The reward does not depend on it, because DoRebirth is
  // static; only the redraw needs the popup.
  AdsHelper::ShowRewarded(
      [popup = Ref(this)](bool isEarned) {
        if (!isEarned)
          UINotificationText::Push(GameConstants::MsgWatchAdsFail());
        else
          DoRebirth(false);
        if (popup) popup->UpdateUI();
      },
      AdsPlacement::PaintKeyboard_Rebirth_Skip_Reward);
}

void PKB_Rebirth_Popup::DoRebirth(bool fullReset) {
  if (fullReset) {
    // Takes all the money, not just the requirement: 1500 against a requirement of 1000 also
    // leaves 0.
    PKB_Upgrade::Money().SetValue(0);
    Data::InkEquipped().SetValue("");
    Data::WorkerPurchaseCount().SetValue(0);
    Data::ResetInkUnlocked();
    Data::WalkSpeedLevel().SetValue(1);
    Data::CanLevel().SetValue(1);
    Data::WorkerSpeedLevel().SetValue(1);
    // Roll size starts from 0, while the three levels above start from 1. Roll speed and roll luck
    // are not set back in this block.
    Data::RollSizeLevel().SetValue(0);
    // These read the saved levels, so they have to come after the resets; otherwise the characters
    // would keep their old speeds and size.
    PKB_Upgrade::ApplyWalkSpeed();
    PKB_Upgrade::ApplyWorkerSpeedToAll();
    PKB_Upgrade::ApplyRollSize();
  }
  Parlex::DataValue<int>& level = Data::RebirthLevel();
  level.SetValue(level.Value() + 1);
  // Saving here stores the reset and the raised level together.
  Data::Save();
  Event_PKB_Rebirth event;
  event.fullReset = fullReset;
  // Posted last, so that listeners find the new level in the data. They can tell from fullReset
  // whether the other progress was lost.
  Parlex::StaticBus<Event_PKB_Rebirth>::Post(event);
  UINotificationText::Push(GameConstants::MsgPaintRebirthSuccess(
      Factory::RebirthMoneyMultiplier(level.Value()), Factory::RebirthWorkerBonusPerLevel()));
}

// ---- The marker

void PKB_Rebirth_Notify::OnEnable() {
  PKB_Upgrade::Money().OnValueChanged.Add(this, &PKB_Rebirth_Notify::OnMoneyChanged);
  // Money may have changed while this was disabled and not listening, so the marker is brought up
  // to date at once.
  UpdateNoti();
}
void PKB_Rebirth_Notify::OnDisable() {
  PKB_Upgrade::Money().OnValueChanged.Remove(this, &PKB_Rebirth_Notify::OnMoneyChanged);
}
void PKB_Rebirth_Notify::UpdateNoti() {
  // The same comparison as for the rebirth button, so the marker shows from the exact amount on.
  if (_goNoti) _goNoti->SetActive(PKB_Rebirth_Popup::Requirement() <= PKB_Upgrade::Money().Value());
}

}  // namespace Game
