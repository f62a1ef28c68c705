/*
 * Keeps two money displays current by polling: the multiplier text once a second and the boost
 * button five times a second. Both also redraw when enabled, and the text does so on a language
 * change or a rebirth. The boost itself is kept by PKB_Upgrade; the button starts it after a
 * rewarded ad and reads back the seconds left.
 */
#include "game/paint/money_widgets.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "engine/text/text.h"
#include "engine/ui/text_animation.h"
#include "game/paint/paint_tutorial.h"
#include "game/paint/paint_upgrade.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
#include "game/presentation/ui/game_utils.h"
#include "game/shell/ads/ads_helper.h"

namespace Game {

REGISTER_TYPE(PKB_Money_Multiplier_Text, "Game.PKB_Money_Multiplier_Text", Component);
REGISTER_TYPE(PKB_UI_Button_MoneyX2, "Game.PKB_UI_Button_MoneyX2", Component);

// ---- The multiplier

void PKB_Money_Multiplier_Text::OnCreate() {
  Locales::SelectedChanged().Add(this, &PKB_Money_Multiplier_Text::Refresh);
  Parlex::StaticBus<Event_PKB_Rebirth>::Subscribe(this, &PKB_Money_Multiplier_Text::OnRebirth);
}

void PKB_Money_Multiplier_Text::OnUpdate() {
  _tickTimer += Clock::Delta();
  // Refresh resets the timer, so a redraw caused by an event also puts off the next tick by a full
  // interval.
  if (_tickTimer >= UI_TICK_INTERVAL) Refresh();
}

// Shows the bonus that ends with the tutorial apart from the lasting one.
void PKB_Money_Multiplier_Text::Refresh() {
  _tickTimer = 0;
  const float own = PKB_Upgrade::CurrentMoneyMultiplier(),
              lesson = PKB_Tutorial::MoneyBoostMultiplier();
  std::string text = GameConstants::MsgPaintRebirthMoneyMultiplier(own);
  // A lesson factor of 1 means no bonus. With own 1 and lesson 2 only the bonus is shown; with own
  // 3 and lesson 2 both are, parted by a dot.
  if (lesson != 1)
    text = (own == 1 ? "" : text + " · ") +
           Factory_Localize::Get(LocalizeKey::PaintLessonBonus, {lesson});
  if (_text) _text->SetContent(text);
}

// ---- The boost

void PKB_UI_Button_MoneyX2::Describe(Fields& fields) {
  fields("_btn", _btn);
  fields("_txtRemaining", _txtRemaining);
  fields("_txtRemainingAnimator", _txtRemainingAnimator);
}

void PKB_UI_Button_MoneyX2::OnCreate() {
  if (_btn) _btn->OnClick.Add(this, &PKB_UI_Button_MoneyX2::OnClick);
}

void PKB_UI_Button_MoneyX2::OnUpdate() {
  _tickTimer += Clock::Delta();
  if (_tickTimer >= UI_TICK_INTERVAL) UpdateUI();
}

void PKB_UI_Button_MoneyX2::UpdateUI() {
  _tickTimer = 0;
  const int64_t seconds = PKB_Upgrade::MoneyX2RemainingSeconds();
  // The button and the countdown exclude each other: at 0 seconds the button can be clicked and
  // the countdown is hidden.
  if (_btn) _btn->SetInteractable(seconds == 0);
  if (!_txtRemaining) return;
  _txtRemaining->Owner().SetActive(seconds > 0);
  if (seconds == 0) return;
  std::string left =
      "<rainbow>" + GameUtils::FormatTime(static_cast<float>(seconds)) + "</rainbow>";
  if (_txtRemainingAnimator)
    _txtRemainingAnimator->SetText(left);
  else
    _txtRemaining->SetContent(left);
}

void PKB_UI_Button_MoneyX2::OnClick() {
  // The button's state can lag by up to one tick, so the boost is checked again at the click.
  if (PKB_Upgrade::IsMoneyX2Active()) return;
  AdsHelper::ShowRewarded(
      [button = Ref(this)](bool isEarned) {
        // The reward or the failure message doesn't depend on this widget still existing; only the
        // redraw does.
        if (isEarned)
          PKB_Upgrade::ActivateMoneyX2();
        else
          Parlex::UINotificationText::Push(GameConstants::MsgWatchAdsFail());
        if (button) button->UpdateUI();
      },
      AdsPlacement::PaintKeyboard_MoneyX2_Rewarded);
}

}  // namespace Game
