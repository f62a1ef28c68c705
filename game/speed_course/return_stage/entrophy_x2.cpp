/*
 * Offers double cups for a rewarded ad at certain places of the course. The pickup, the button and
 * the "x2" label share two observed values of ZTL_Static::Now(). The pickup puts itself into
 * EntrophyX2Focus when the player enters, and the button follows that focus. A click shows the ad;
 * once it is earned, EntrophyMultiplier becomes 2, which hides the pickups and shows the label.
 */
#include "game/speed_course/return_stage/entrophy_x2.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "game/character/character.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_helper.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Entrophy_X2, "Game.ZTL_Entrophy_X2", MonoCached);
REGISTER_TYPE(ZTL_UI_Button_EntrophyX2, "Game.ZTL_UI_Button_EntrophyX2", UI_Button_Focus);
REGISTER_TYPE(ZTL_Entrophy_Multiplier, "Game.ZTL_Entrophy_Multiplier", Component);

using Parlex::UINotificationText;

void ZTL_Entrophy_X2::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_respawnTimeInSeconds", _respawnTimeInSeconds);
}

void ZTL_Entrophy_X2::OnStart() {
  ZTL_Static::Now().EntrophyMultiplier.OnValueChanged.Add(this,
                                                          &ZTL_Entrophy_X2::OnMultiplierChanged);
  // The handler ignores its argument and reads the current value, so a pickup that starts while
  // the multiplier is already 2 hides at once.
  OnMultiplierChanged(1);
}

void ZTL_Entrophy_X2::OnMultiplierChanged(const int&) {
  if (ZTL_Static::Now().EntrophyMultiplier.Value() > 1)
    Release(false);
  else
    Owner().SetActive(true);
}

void ZTL_Entrophy_X2::LeaveFocus() {
  // Clears the focus only if it is this pickup's own. If the player enters place B before leaving
  // A, A's exit must not take the button from B.
  if (ZTL_Static::Now().EntrophyX2Focus.Value() == this)
    ZTL_Static::Now().EntrophyX2Focus.SetValue({});
}

void ZTL_Entrophy_X2::Release(bool respawns) {
  Owner().SetActive(false);
  // A delay still running from an earlier release would otherwise switch the pickup on again after
  // it was hidden for good.
  _respawn.Stop();
  // Not left to the trigger's exit: the button must not hang over a hidden place.
  LeaveFocus();
  if (respawns)
    _respawn = TweenHandle::Delay(this, _respawnTimeInSeconds, [this] { Owner().SetActive(true); });
}

void ZTL_Entrophy_X2::OnTriggerEnterFunc(Ref<Character> character) {
  if (character->IsPlayer()) ZTL_Static::Now().EntrophyX2Focus.SetValue(this);
}
void ZTL_Entrophy_X2::OnTriggerExitFunc(Ref<Character> character) {
  if (character->IsPlayer()) LeaveFocus();
}

void ZTL_UI_Button_EntrophyX2::OnStart() {
  ZTL_Static::Now().EntrophyX2Focus.OnValueChanged.Add(this,
                                                       &ZTL_UI_Button_EntrophyX2::OnFocusChanged);
}

void ZTL_UI_Button_EntrophyX2::OnFocusChanged(const Ref<ZTL_Entrophy_X2>&) {
  // Empty when the player has left; the button then gets no transform to follow.
  const Ref<ZTL_Entrophy_X2>& pickup = ZTL_Static::Now().EntrophyX2Focus.Value();
  SetOffset({0, 1.75f, 0});
  SetFocus(pickup ? &pickup->GetTransform() : nullptr);
}

void ZTL_UI_Button_EntrophyX2::Button_OnClick() {
  UI_Button_Focus::Button_OnClick();
  // The answer may come much later, so the callback captures nothing and looks up the focus when
  // it runs.
  AdsHelper::ShowRewarded(
      [](bool isEarned) {
        // Without the reward the multiplier and the pickup stay as they are, and the player may
        // try again.
        if (!isEarned) {
          UINotificationText::Push(GameConstants::MsgWatchAdsFail());
          return;
        }
        ZTL_Static::Now().EntrophyMultiplier.SetValue(2);
        UINotificationText::Push(GameConstants::MsgReceiveEntrophyX2(1));
        if (Ref<ZTL_Entrophy_X2> pickup = ZTL_Static::Now().EntrophyX2Focus.Value())
          pickup->Release(true);
      },
      AdsPlacement::Zoomtile_EntrophyX2_Rewarded);
}

void ZTL_Entrophy_Multiplier::Describe(Fields& fields) { fields("_txtMultiplier", _txtMultiplier); }

void ZTL_Entrophy_Multiplier::OnStart() {
  ZTL_Static::Now().EntrophyMultiplier.OnValueChanged.Add(
      this, &ZTL_Entrophy_Multiplier::OnMultiplierChanged);
  OnMultiplierChanged(1);
}

void ZTL_Entrophy_Multiplier::OnMultiplierChanged(const int&) {
  if (!_txtMultiplier) return;
  int multiplier = ZTL_Static::Now().EntrophyMultiplier.Value();
  // A multiplier of 1 hides the label; 2 shows "x2".
  _txtMultiplier->Owner().SetActive(multiplier >= 2);
  if (multiplier >= 2) _txtMultiplier->SetContent("x" + std::to_string(multiplier));
}

}  // namespace Game
