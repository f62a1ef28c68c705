#pragma once

#include "base/core/data/data_value.h"
#include "game/speed_course/timed_event/event_config.h"
#include "game/speed_course/world_asset.h"

namespace Game {

class ZTL_Entrophy_X2;
class ZTL_Step_Stand;
class ZTL_Treadmill;

// The state of the speed course while one of its worlds is played.
class ZTL_Static {
 public:
  template <class T>
  using Value = Parlex::DataValue<T>;

  // Each world starts with new values that have no listeners yet.
  struct Session {
    Value<int> WorldID{1};
    Value<Shared<ZTL_Event_Asset>> ActiveEvent;  // none between two events
    Value<double> ActiveEventEndTime{0};         // game time
    Value<Ref<ZTL_Step_Stand>> EquippedStepBonus;
    Value<Ref<ZTL_Treadmill>> SelectedTreadmill;
    Value<int> EntrophyMultiplier{1};  // for all cups that the course pays
    Value<Ref<ZTL_Entrophy_X2>> EntrophyX2Focus;

    // ---- The chase out of a box
    Value<double> BoxEventBaseTrophy{0};
    Value<bool> IsBoxEventOn{false};        // from the opening on, until nobody is hunted any more
    Value<double> BoxEventChaseEndTime{0};  // game time, when the chase is won; 0 before its boss

    // ---- The timed boss event
    // The event that is offered or played; only the scene's manager knows whether it has started.
    Value<Shared<ZTL_MinigameEvent_Config>> ActiveMinigameEvent;
    Value<std::string> EventGateText;  // of its sign, while the player is too close to read that
    Value<float> MinigameEventSpeedMultiplier{1};
    Value<float> MinigameEventBossHpPercent{1};
    Value<int> MinigameEventBossPhase{0};
    Value<int> MinigameEventBotKillCount{0};
    Value<double> MinigameEventCupGained{0};
    Value<double> MinigameEventBaseTrophy{0};
  };
  static Session& Now();
  static void InitSession();

  // The speed boost of ads goes on in other worlds; it is forgotten when the game ends.
  static Value<double>& AdsSpeedBoostEndTime();  // game time; 0 without one
  static Value<int>& AdsSpeedBoostStepIndex();   // -1: none taken yet

  static Shared<ZTL_World_Asset> World();
  static Shared<ZTL_Step_Bonus_Asset> GetBestStepBonus();  // that the player's cups allow
  static float ActiveExpMultiplier();
  static std::string BuildEventStartText(const ZTL_Event_Asset& event);
  static std::string BuildEventActiveText(const Shared<ZTL_Event_Asset>& event,
                                          int64_t secondsLeft);
  static std::string FormatDuration(int64_t seconds);  // "05:30"; minutes go on beyond 60
  static void ClearMinigameEvent();                    // except the cups, which are still shown
};

}  // namespace Game
