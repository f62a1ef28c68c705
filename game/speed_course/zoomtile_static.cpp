/*
 * Holds the values that the parts of the speed course share, and derives multipliers, bonuses and
 * event texts from them. What belongs to one world sits in a Session that InitSession replaces as
 * a whole; the two values of the ad boost live beside it and so outlast the change. Now creates a
 * session on demand, so that it can be read before a world has been opened. Hooks set at the start
 * answer questions about the course for skins, world selection and notifications.
 */
#include "game/speed_course/zoomtile_static.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/number_text.h"
#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "game/character/skin/character_renderer.h"
#include "game/hub/minigame_selection_asset.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/ui/quest_focus_msg.h"
#include "game/presentation/ui/ui_notification_warning.h"
#include "game/shell/save/data_currency.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/return_stage/entrophy_x2.h"
#include "game/speed_course/stations/step_stand.h"
#include "game/speed_course/stations/treadmill.h"
#include "game/speed_course/timed_event/event_manager.h"

namespace Game {

// The function slots are filled before the first scene, so that code in a scene finds them set.
static const StartHook s_answers(StartMoment::BeforeFirstScene, [] {
  Character_Renderer::HidesSpecialSkins = [] {
    return ZTL_MinigameEvent_SceneManager::HasInstance();
  };
  Minigame_Selection_Asset::LastWorld = [] {
    auto world = Factory_Zoomtile::GetWorld(Data_Zoomtile::LastWorldID().Value());
    // A saved ID that no world has gives an empty name.
    return world ? world->SceneName() : std::string();
  };
  Parlex::UINotificationText::IsPlaceTaken = [] {
    return ZTL_Static::Now().IsBoxEventOn.Value() || UI_Notification_Warning::IsShowing() ||
           Quest_Focus_Msg::IsFocusing();
  };
});

namespace {

RunStatic<std::unique_ptr<ZTL_Static::Session>> s_session;
RunStatic<Parlex::DataValue<double>> s_adsSpeedBoostEndTime{
    [] { return Parlex::DataValue<double>(0); }};
RunStatic<Parlex::DataValue<int>> s_adsSpeedBoostStepIndex{
    [] { return Parlex::DataValue<int>(-1); }};

}  // namespace

ZTL_Static::Session& ZTL_Static::Now() {
  if (!*s_session) InitSession();
  return **s_session;
}

// Destroys the previous session with its values and their listeners, so a reference from Now()
// must not be kept across this call.
void ZTL_Static::InitSession() { *s_session = std::make_unique<Session>(); }

Shared<ZTL_World_Asset> ZTL_Static::World() {
  return Factory_Zoomtile::GetWorld(Now().WorldID.Value());
}

float ZTL_Static::ActiveExpMultiplier() {
  const Shared<ZTL_Event_Asset>& event = Now().ActiveEvent.Value();
  bool isExp =
      event && (event->Type() == ZTL_Event_Type::X2Exp || event->Type() == ZTL_Event_Type::X5Exp);
  // Without an event, or during a treadmill event, the factor is a neutral 1.
  return isExp ? event->ExpMultiplier() : 1;
}

std::string ZTL_Static::FormatDuration(int64_t seconds) {
  // Time that has run out shows as 00:00 instead of a negative number. 3725 seconds are 62 minutes
  // and 5 seconds, shown as 62:05.
  seconds = std::max<int64_t>(seconds, 0);
  return NumberText::Format(seconds / 60, "00") + ":" + NumberText::Format(seconds % 60, "00");
}

static std::string EventLabel(const ZTL_Event_Asset& event) {
  switch (event.Type()) {
    case ZTL_Event_Type::CandyTreadmill: return Factory_Localize::Get("Candy Treadmill Event");
    case ZTL_Event_Type::AdminTreadmill: return Factory_Localize::Get("Admin Treadmill Event");
    default: return Factory_Localize::Get("x{0:0.#} EXP Event", {event.ExpMultiplier()});
  }
}

std::string ZTL_Static::BuildEventStartText(const ZTL_Event_Asset& event) {
  const float minutes = event.DurationSeconds() / 60;
  switch (event.Type()) {
    case ZTL_Event_Type::CandyTreadmill:
    case ZTL_Event_Type::AdminTreadmill:
      return GameConstants::MsgEventTreadmillSpawn(EventLabel(event), minutes);
    default: return GameConstants::MsgEventExpActive(event.ExpMultiplier(), minutes);
  }
}

// Needs an event: callers must rule out the empty ActiveEvent between two events first.
std::string ZTL_Static::BuildEventActiveText(const Shared<ZTL_Event_Asset>& event,
                                             int64_t secondsLeft) {
  return GameConstants::MsgZtlEventActive(EventLabel(*event), FormatDuration(secondsLeft));
}

Shared<ZTL_Step_Bonus_Asset> ZTL_Static::GetBestStepBonus() {
  Shared<ZTL_World_Asset> world = World();
  if (!world) return {};
  auto best = world->GetBestStepBonus(Data_Currency::Cup().Value());
  // A player whose cups reach no bonus gets the world's default one.
  return best ? best : world->DefaultBonus();
}

ZTL_Static::Value<double>& ZTL_Static::AdsSpeedBoostEndTime() { return *s_adsSpeedBoostEndTime; }
ZTL_Static::Value<int>& ZTL_Static::AdsSpeedBoostStepIndex() { return *s_adsSpeedBoostStepIndex; }

// Returns these values to what a new session starts with: no event, factors of 1, counters at 0.
void ZTL_Static::ClearMinigameEvent() {
  Now().ActiveMinigameEvent.SetValue({});
  Now().MinigameEventSpeedMultiplier.SetValue(1);
  Now().MinigameEventBossHpPercent.SetValue(1);
  Now().MinigameEventBossPhase.SetValue(0);
  Now().MinigameEventBotKillCount.SetValue(0);
}

}  // namespace Game
