#include "game/speed_course/zoomtile_static.h"

#include "engine/core/number_text.h"
#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "game/character/skin/character_renderer.h"
#include "game/hub/minigame_selection_asset.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/save/data_currency.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/return_stage/entrophy_x2.h"
#include "game/speed_course/stations/step_stand.h"
#include "game/speed_course/stations/treadmill.h"
#include "game/speed_course/timed_event/event_manager.h"

namespace Game {

static const StartHook s_answers(StartMoment::BeforeFirstScene, [] {
  Character_Renderer::HidesSpecialSkins = [] {
    return ZTL_MinigameEvent_SceneManager::HasInstance();
  };
  Minigame_Selection_Asset::LastWorld = [] {
    auto world = Factory_Zoomtile::GetWorld(Data_Zoomtile::LastWorldID().Value());
    return world ? world->SceneName() : std::string();
  };
});

struct ZTL_Static::Session {
  Value<int> worldID{1};
  Value<Shared<ZTL_Event_Asset>> activeEvent;
  Value<int64_t> activeEventEndUnix{0};
  Value<Ref<ZTL_Step_Stand>> equippedStepBonus;
  Value<Ref<ZTL_Treadmill>> selectedTreadmill;
  Value<int> entrophyMultiplier{1};
  Value<Ref<ZTL_Entrophy_X2>> entrophyX2Focus;
  Value<Shared<ZTL_MinigameEvent_Config>> activeMinigameEvent;
  Value<float> speedMultiplier{1}, bossHpPercent{1};
  Value<int> bossPhase{0}, botKillCount{0};
  Value<double> cupGained{0}, baseTrophy{0}, boxBaseTrophy{0};
};

namespace {

RunStatic<Parlex::DataValue<int64_t>> s_adsSpeedBoostEndUnix{
    [] { return Parlex::DataValue<int64_t>(0); }};
RunStatic<Parlex::DataValue<int>> s_adsSpeedBoostStepIndex{
    [] { return Parlex::DataValue<int>(-1); }};

}  // namespace

std::unique_ptr<ZTL_Static::Session>& ZTL_Static::Slot() {
  static RunStatic<std::unique_ptr<Session>> session;
  return *session;
}

ZTL_Static::Session& ZTL_Static::Current() {
  if (!Slot()) InitSession();
  return *Slot();
}

void ZTL_Static::InitSession() { Slot() = std::make_unique<Session>(); }

Shared<ZTL_World_Asset> ZTL_Static::World() {
  return Factory_Zoomtile::GetWorld(WorldID().Value());
}

float ZTL_Static::ActiveExpMultiplier() {
  const Shared<ZTL_Event_Asset>& event = ActiveEvent().Value();
  bool isExp =
      event && (event->Type() == ZTL_Event_Type::X2Exp || event->Type() == ZTL_Event_Type::X5Exp);
  return isExp ? event->ExpMultiplier() : 1;
}

std::string ZTL_Static::FormatDuration(int64_t seconds) {
  seconds = std::max<int64_t>(seconds, 0);
  return NumberText::Format(seconds / 60, "00") + ":" + NumberText::Format(seconds % 60, "00");
}

std::string ZTL_Static::BuildEventActiveText(const Shared<ZTL_Event_Asset>& event,
                                             int64_t secondsLeft) {
  std::string label = "Event";
  switch (event->Type()) {
    case ZTL_Event_Type::CandyTreadmill: label = "Candy Treadmill Event"; break;
    case ZTL_Event_Type::AdminTreadmill: label = "Admin Treadmill Event"; break;
    case ZTL_Event_Type::X2Exp:
    case ZTL_Event_Type::X5Exp:
      label = "x" + NumberText::Format(static_cast<double>(event->ExpMultiplier()), "0.#") +
              " EXP Event";
      break;
  }
  return GameConstants::MsgZtlEventActive(label, FormatDuration(secondsLeft));
}

Shared<ZTL_Step_Bonus_Asset> ZTL_Static::GetBestStepBonus() {
  Shared<ZTL_World_Asset> world = World();
  if (!world) return {};
  auto best = world->GetBestStepBonus(Data_Currency::Cup().Value());
  return best ? best : world->DefaultBonus();
}

ZTL_Static::Value<int>& ZTL_Static::WorldID() { return Current().worldID; }
ZTL_Static::Value<Shared<ZTL_Event_Asset>>& ZTL_Static::ActiveEvent() {
  return Current().activeEvent;
}
ZTL_Static::Value<int64_t>& ZTL_Static::ActiveEventEndUnix() {
  return Current().activeEventEndUnix;
}
ZTL_Static::Value<Ref<ZTL_Step_Stand>>& ZTL_Static::EquippedStepBonus() {
  return Current().equippedStepBonus;
}
ZTL_Static::Value<Ref<ZTL_Treadmill>>& ZTL_Static::SelectedTreadmill() {
  return Current().selectedTreadmill;
}
ZTL_Static::Value<int>& ZTL_Static::EntrophyMultiplier() { return Current().entrophyMultiplier; }
ZTL_Static::Value<Ref<ZTL_Entrophy_X2>>& ZTL_Static::EntrophyX2Focus() {
  return Current().entrophyX2Focus;
}
ZTL_Static::Value<int64_t>& ZTL_Static::AdsSpeedBoostEndUnix() { return *s_adsSpeedBoostEndUnix; }
ZTL_Static::Value<int>& ZTL_Static::AdsSpeedBoostStepIndex() { return *s_adsSpeedBoostStepIndex; }

ZTL_Static::Value<Shared<ZTL_MinigameEvent_Config>>& ZTL_Static::ActiveMinigameEvent() {
  return Current().activeMinigameEvent;
}
ZTL_Static::Value<float>& ZTL_Static::MinigameEventSpeedMultiplier() {
  return Current().speedMultiplier;
}
ZTL_Static::Value<float>& ZTL_Static::MinigameEventBossHpPercent() {
  return Current().bossHpPercent;
}
ZTL_Static::Value<int>& ZTL_Static::MinigameEventBossPhase() { return Current().bossPhase; }
ZTL_Static::Value<int>& ZTL_Static::MinigameEventBotKillCount() { return Current().botKillCount; }
ZTL_Static::Value<double>& ZTL_Static::MinigameEventCupGained() { return Current().cupGained; }
ZTL_Static::Value<double>& ZTL_Static::MinigameEventBaseTrophy() { return Current().baseTrophy; }
void ZTL_Static::ClearMinigameEvent() {
  ActiveMinigameEvent().SetValue({});
  MinigameEventSpeedMultiplier().SetValue(1);
  MinigameEventBossHpPercent().SetValue(1);
  MinigameEventBossPhase().SetValue(0);
  MinigameEventBotKillCount().SetValue(0);
}
ZTL_Static::Value<double>& ZTL_Static::BoxEventBaseTrophy() { return Current().boxBaseTrophy; }

}  // namespace Game
