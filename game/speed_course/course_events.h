#pragma once

#include "base/core/events/static_bus.h"
#include "engine/core/asset.h"

namespace Game {

class Character;
class ZTL_Event_Asset;
class ZTL_MinigameEvent_Config;
class ZTL_Step_Bonus_Asset;

// A timed event of the world begins.
struct Event_ZTL_Event_Start : Parlex::IEvent {
  const Shared<ZTL_Event_Asset> event;
};

struct Event_ZTL_Event_End : Parlex::IEvent {
  const Shared<ZTL_Event_Asset> event;
};

// The timed boss event begins.
struct Event_ZTL_MinigameEvent_Start : Parlex::IEvent {
  const Shared<ZTL_MinigameEvent_Config> config;
};

struct Event_ZTL_MinigameEvent_End : Parlex::IEvent {
  const Shared<ZTL_MinigameEvent_Config> config;
};

constexpr int kLastBossPhase = 2;  // the boss walks, and its helpers blow themselves up

// The health is a share from 0 to 1.
struct Event_ZTL_MinigameEvent_BossPhaseChange : Parlex::IEvent {
  const int phase;
  const float hpPercent;
};

struct Event_ZTL_MinigameEvent_SpeedPhaseChange : Parlex::IEvent {
  const float speedMultiplier;
  const int phaseIndex;
};

// A character has reached the course's end.
struct Event_ZTL_ReturnBackWithReward : Parlex::IEvent {
  const Ref<Character> character;
};

struct Event_ZTL_StepBonus_AutoEquip : Parlex::IEvent {
  const Shared<ZTL_Step_Bonus_Asset> asset;
};

}  // namespace Game
