/*
 * Runs the course's HUD: the button that sells a speed boost for an ad, the time left of that
 * boost, and the lines for the current event and the boss chase. Five times a second at most, it
 * reads the shared session values and redraws. The boost's step and end time are kept outside this
 * component, so they outlast it, and the redraw also ends a boost that has run out.
 */
#include "game/speed_course/hud/zoomtile_gui.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/ui/text_animation.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/ui/ui_notification_warning.h"
#include "game/shell/ads/ads_helper.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_GUI, "Game.ZTL_GUI", Component);

constexpr double kBoostSeconds = 600;  // from each ad on
constexpr float kTickInterval = 0.2f;

void ZTL_GUI::Describe(Fields& fields) {
  fields("_btnSpeedBoost", _btnSpeedBoost);
  fields("_txtSpeedBoost", _txtSpeedBoost);
  fields("_txtSpeedBoostRemaining", _remaining.text);
  fields("_txtSpeedBoostAnimator", _remaining.animation);
  fields("_txtEventActived", _event.text);
  fields("_txtEventAnimator", _event.animation);
  fields("_eventGround", _event.ground);
  fields("_txtEventBoxBossChase", _bossChase);
}

// Empty content hides the line, or its ground if there is one, and leaves the old text in place.
// Text that is already shown isn't set again, which matters because this runs on each tick.
void ZTL_GUI::Line::Show(const std::string& content) const {
  if (!text) return;
  (ground ? *ground : text->Owner()).SetActive(!content.empty());
  const std::string shown = animation ? "<rainbow>" + content + "</rainbow>" : content;
  if (content.empty() || text->Content() == shown) return;
  if (animation)
    animation->SetText(shown);
  else
    text->SetContent(shown);
}

void ZTL_GUI::OnCreate() {
  if (_btnSpeedBoost) _btnSpeedBoost->OnClick.Add(this, &ZTL_GUI::OnBoostClicked);
}
void ZTL_GUI::OnStart() { Refresh(); }

void ZTL_GUI::OnUpdate() {
  _tickTimer += Clock::Delta();
  if (_tickTimer < kTickInterval) return;
  _tickTimer = 0;
  Refresh();
}

Ref<ZTL_Character> ZTL_GUI::Racer() {
  // The player's racer is looked up again once the stored one is gone. A new one doesn't know of a
  // running boost, so it is switched on for it here.
  if (_racer) return _racer;
  _racer = ZTL_Character::Players();
  if (_racer && ZTL_Static::AdsSpeedBoostEndTime().Value() > Clock::Time())
    _racer->SetAdsMultiplierEnabled(true);  // it was bought in another world
  return _racer;
}

void ZTL_GUI::OnBoostClicked() {
  AdsHelper::ShowRewarded(
      [gui = Ref(this)](bool isEarned) {
        if (!isEarned) {
          Parlex::UINotificationText::Push(GameConstants::MsgWatchAdsFail());
          return;
        }
        Parlex::DataValue<int>& step = ZTL_Static::AdsSpeedBoostStepIndex();
        // Each ad moves one step up the list of multipliers and restarts the time instead of
        // adding to it: with 200 seconds left, the boost then lasts 600, not 800.
        step.SetValue(step.Value() + 1);
        ZTL_Static::AdsSpeedBoostEndTime().SetValue(Clock::Time() + kBoostSeconds);
        // The ad may have ended in another world.
        if (Ref<ZTL_Character> racer = ZTL_Character::Players())
          racer->SetAdsMultiplierEnabled(true);
        // The HUD may be gone after the ad; the boost is stored and applied without it.
        if (gui) gui->Refresh();
      },
      AdsPlacement::Zoomtile_ButtonSpeedMultiplier_Rewarded);
}

// Whole seconds of game time.
static int64_t SecondsUntil(double end) {
  // Rounded up, so that 0.2 seconds still count as 1 and the result is 0 or less only when the end
  // has been reached.
  return static_cast<int64_t>(std::ceil(end - Clock::Time()));
}
static std::string TimeLeft(int64_t seconds) {
  return seconds > 0 ? GameConstants::MsgZtlRemain(ZTL_Static::FormatDuration(seconds)) : "";
}

void ZTL_GUI::Refresh() {
  Ref<ZTL_Character> racer = Racer();
  if (!racer) return;
  RefreshBoost(*racer);
  const ZTL_Static::Session& now = ZTL_Static::Now();
  const Shared<ZTL_Event_Asset>& event = now.ActiveEvent.Value();
  const int64_t eventLeft = SecondsUntil(now.ActiveEventEndTime.Value());
  // The gate's text takes precedence; the running event is shown only if that is empty. Line
  // breaks become spaces to keep it on one line.
  std::string line = now.EventGateText.Value();
  std::ranges::replace(line, '\n', ' ');
  if (line.empty() && event && eventLeft > 0)
    line = ZTL_Static::BuildEventActiveText(event, eventLeft);
  _event.Show(line);
  if (!_bossChase) return;
  _bossChase->SetContent(TimeLeft(SecondsUntil(now.BoxEventChaseEndTime.Value())));
  // Visible during the box event even when no chase time is left, but hidden while a warning is on
  // screen.
  _bossChase->Owner().SetActive(now.IsBoxEventOn.Value() && !UI_Notification_Warning::IsShowing());
}

void ZTL_GUI::RefreshBoost(ZTL_Character& racer) {
  Parlex::DataValue<double>& boostEnd = ZTL_Static::AdsSpeedBoostEndTime();
  const int64_t left = SecondsUntil(boostEnd.Value());
  // An end time of 0 stands for no boost, so the expiry is handled once and not on each tick. The
  // step is kept here, and the next ad continues from it.
  if (left <= 0 && boostEnd.Value() != 0) {
    boostEnd.SetValue(0);
    racer.SetAdsMultiplierEnabled(false);
  }
  const int world = ZTL_Static::Now().WorldID.Value(),
            step = ZTL_Static::AdsSpeedBoostStepIndex().Value();
  auto multiplierAt = [world](int at) {
    return Factory_Localize_Number::CompactRounded(
        Factory_Zoomtile::GetAdsSpeedMultiplierAtStep(world, at), 2);
  };
  // The button offers the next multiplier; the line below it shows the current one.
  _remaining.Show(left > 0 ? "x" + multiplierAt(step) + " · " + TimeLeft(left) : "");
  // Steps past the end of the list give its last multiplier, so at the top the button repeats the
  // current one.
  if (_txtSpeedBoost)
    _txtSpeedBoost->SetContent(GameConstants::MsgZtlSpeedBoost(multiplierAt(step + 1)));
  // Disabled only while a boost at the top step is running; once it has expired, another ad can
  // renew it.
  if (_btnSpeedBoost)
    _btnSpeedBoost->SetInteractable(left <= 0 || !Factory_Zoomtile::IsMaxAdsSpeedStep(world, step));
}

}  // namespace Game
