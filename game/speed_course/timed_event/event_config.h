#pragma once

#include "base/core/data/data_block.h"
#include "engine/core/asset.h"
#include "engine/core/maths.h"

namespace Game {

class Item_Asset;

// How many times faster speed grows from a moment of the event on.
struct ZTL_MinigameEvent_SpeedPhase {
  float StartSeconds = 0, SpeedMultiplier = 2;
  void Describe(Fields& fields);
};

// One kind of timed event with a boss. Ranges run from x to y, times are in seconds.
class ZTL_MinigameEvent_Config : public Asset {
 public:
  std::string ModeName = "New Event";
  std::string EventSceneName;

  // ---- The gate
  Vec2 FirstSessionCooldown{30, 60}, Interval{180, 300};
  float GateOpenDurationSeconds = 180;

  // ---- The event
  float DurationSeconds = 180;  // until the boss has no health left
  std::vector<ZTL_MinigameEvent_SpeedPhase> SpeedPhases;
  bool NoAttackMode = false;  // nobody hurts the player
  float PlayerAttackRangeMultiplier = 1;
  bool EnableBossPhase = true;
  float Phase1HpThreshold = 0.66f, Phase2HpThreshold = 0.33f;

  // ---- The boss and the mini-bosses it drops
  int KingBossLevel = 10;
  Vec2 BossSpawnInterval{5, 10};
  int BossSpawnCount = 3;
  float BossSpawnDelay = 0.1f;
  float BossMiniBossLifetime = 10;
  float BotExplosionDelay = 2;

  // ---- The stands that send out mini-bosses
  bool EnableBotSpawn = true;
  Vec2 BotSpawnInterval{5, 10}, BotIdleAfterSpawn{3, 5};
  int BotMaxPerStand = 5;
  int BotLevel = 10;

  // ---- Cups
  double TrophyRewardCoefficient = 0.22, TrophyRewardMinValue = 1;
  Vec2 TrophyDropInterval{5, 10}, TrophyDropLifetime{10, 15};
  int TrophyDropCountMin = 10, TrophyDropCountMax = 20;
  float TrophyDropHeight = 5;

  // ---- The player's weapon, which gets better with kills
  bool EnableWeaponEquip = true;
  int WeaponEvolutionKillCount = 10;
  std::vector<Shared<Item_Asset>> WeaponEvolutions;

  int GetSpeedPhaseIndex(float elapsedSeconds) const;  // the last listed that has begun, or -1
  float GetSpeedMultiplierAtTime(float elapsedSeconds) const;
  int GetBossPhase(float health) const;     // 0, 1 or 2
  double RewardFor(double baseCups) const;  // of a mini-boss, in whole cups

  void Describe(Fields& fields) override;
};

// The world that the player has left for an event.
class ZTL_MinigameEvent_DataSave : public Parlex::DataBlock<ZTL_MinigameEvent_DataSave> {
 public:
  static int GetWorldID() { return Instance().worldID; }
  static void SetWorldID(int id);

  void Describe(Fields& fields) override { fields("worldID", worldID); }

 private:
  int worldID = 0;
};

}  // namespace Game
