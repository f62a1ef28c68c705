#include "game/speed_course/hud/zoomtile_gui.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/ui/text_animation.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_helper.h"
#include "game/speed_course/box_event/box_boss.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_GUI, "Game.ZTL_GUI", Component);

constexpr int64_t kBoostSeconds = 600;  // from each ad on
constexpr float kTickInterval = 0.2f;

void ZTL_GUI::Describe(Fields& fields) {
  fields("_btnSpeedBoost", _btnSpeedBoost);
  fields("_txtSpeedBoost", _txtSpeedBoost);
  fields("_txtSpeedBoostRemaining", _remaining.text);
  fields("_txtSpeedBoostAnimator", _remaining.animation);
  fields("_txtEventActived", _event.text);
  fields("_txtEventAnimator", _event.animation);
  fields("_eventGround", _event.ground);
  fields("_txtEventBoxBossChase", _bossChase.text);
}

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
  if (_racer) return _racer;
  _racer = ZTL_Character::Players();
  if (_racer && ZTL_Static::AdsSpeedBoostEndUnix().Value() > Clock::UtcSeconds())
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
        step.SetValue(step.Value() + 1);
        ZTL_Static::AdsSpeedBoostEndUnix().SetValue(Clock::UtcSeconds() + kBoostSeconds);
        // The ad may have ended in another world.
        if (Ref<ZTL_Character> racer = ZTL_Character::Players())
          racer->SetAdsMultiplierEnabled(true);
        if (gui) gui->Refresh();
      },
      AdsPlacement::Zoomtile_ButtonSpeedMultiplier_Rewarded);
}

void ZTL_GUI::Refresh() {
  Ref<ZTL_Character> racer = Racer();
  if (!racer) return;
  int64_t now = Clock::UtcSeconds();
  Parlex::DataValue<int64_t>& boostEnd = ZTL_Static::AdsSpeedBoostEndUnix();
  bool isBoosted = boostEnd.Value() > now;
  if (!isBoosted && boostEnd.Value() != 0) {
    boostEnd.SetValue(0);
    racer->SetAdsMultiplierEnabled(false);
  }
  _remaining.Show(
      isBoosted ? GameConstants::MsgZtlRemain(ZTL_Static::FormatDuration(boostEnd.Value() - now))
                : "");

  int world = ZTL_Static::Now().WorldID.Value(),
      step = ZTL_Static::AdsSpeedBoostStepIndex().Value();
  if (_txtSpeedBoost)
    _txtSpeedBoost->SetContent(
        GameConstants::MsgZtlSpeedBoost(Factory_Localize_Number::CompactRounded(
            Factory_Zoomtile::GetAdsSpeedMultiplierAtStep(world, step + 1), 2)));
  if (_btnSpeedBoost)
    _btnSpeedBoost->SetInteractable(!isBoosted ||
                                    !Factory_Zoomtile::IsMaxAdsSpeedStep(world, step));

  Shared<ZTL_Event_Asset> event = ZTL_Static::Now().ActiveEvent.Value();
  int64_t eventLeft = ZTL_Static::Now().ActiveEventEndUnix.Value() - now;
  _event.Show(event && eventLeft > 0 ? ZTL_Static::BuildEventActiveText(event, eventLeft) : "");
  int64_t chaseLeft = ZTL_BoxEvent_Boss::ChaseEndUnix() - now;
  _bossChase.Show(chaseLeft > 0 ? GameConstants::MsgZtlRemain(ZTL_Static::FormatDuration(chaseLeft))
                                : "");
}

}  // namespace Game
