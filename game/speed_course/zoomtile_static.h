#pragma once

#include "base/core/data/data_value.h"
#include "game/speed_course/timed_event/event_config.h"
#include "game/speed_course/world_asset.h"

namespace Game {

class ZTL_Entrophy_X2;
class ZTL_Step_Stand;
class ZTL_Treadmill;

// What holds while a world of the course is played. A new world begins with fresh values, to which
// nobody listens yet; the speed boost of ads goes on until the game ends.
class ZTL_Static {
 public:
  template <class T>
  using Value = Parlex::DataValue<T>;

  static void InitSession();

  static Value<int>& WorldID();
  static Shared<ZTL_World_Asset> World();

  static Value<Shared<ZTL_Event_Asset>>& ActiveEvent();  // none between two events
  static Value<int64_t>& ActiveEventEndUnix();
  static float ActiveExpMultiplier();
  static std::string BuildEventActiveText(const Shared<ZTL_Event_Asset>& event,
                                          int64_t secondsLeft);
  static std::string FormatDuration(int64_t seconds);  // "05:30"; minutes go on beyond 60

  static Value<Ref<ZTL_Step_Stand>>& EquippedStepBonus();
  static Shared<ZTL_Step_Bonus_Asset> GetBestStepBonus();  // that the player's cups allow
  static Value<Ref<ZTL_Treadmill>>& SelectedTreadmill();

  static Value<int>& EntrophyMultiplier();  // of the cups at the course's end
  static Value<Ref<ZTL_Entrophy_X2>>& EntrophyX2Focus();

  static Value<int64_t>& AdsSpeedBoostEndUnix();
  static Value<int>& AdsSpeedBoostStepIndex();  // -1: none taken yet

  // ---- The timed boss event
  // The one that is offered or played. Whether its own scene runs, that scene's manager knows.
  static Value<Shared<ZTL_MinigameEvent_Config>>& ActiveMinigameEvent();
  static Value<float>& MinigameEventSpeedMultiplier();
  static Value<float>& MinigameEventBossHpPercent();
  static Value<int>& MinigameEventBossPhase();
  static Value<int>& MinigameEventBotKillCount();
  static Value<double>& MinigameEventCupGained();
  static Value<double>& MinigameEventBaseTrophy();
  static void ClearMinigameEvent();  // but for the cups, which are still told
  static Value<double>& BoxEventBaseTrophy();

 private:
  struct Session;
  static std::unique_ptr<Session>& Slot();
  static Session& Current();
};

}  // namespace Game
