/*
 * Binds the settings of a timed event to their keys in stored data and answers what depends on
 * them: the speed phase for a moment, the boss phase for a health, the cups for a reward. The
 * answers follow from the settings and the argument alone, so a caller can ask each frame and
 * compare with its last answer. The world to return to has a saved block of its own.
 */
#include "game/speed_course/timed_event/event_config.h"

#include "engine/core/type_registry.h"
#include "game/character/item/item_asset.h"
#include "game/speed_course/course_events.h"

namespace Game {

REGISTER_TYPE(ZTL_MinigameEvent_Config, "Game.ZTL_MinigameEvent_Config", Asset);

void ZTL_MinigameEvent_SpeedPhase::Describe(Fields& fields) {
  fields("StartSeconds", StartSeconds);
  fields("SpeedMultiplier", SpeedMultiplier);
}

// A range takes two keys, one for each end of the same Vec2. Keys and members needn't match:
// _botNoAttackMode fills NoAttackMode.
void ZTL_MinigameEvent_Config::Describe(Fields& fields) {
  fields("_modeName", ModeName);
  fields("_eventSceneName", EventSceneName);
  fields("_firstSessionCooldownMinSeconds", FirstSessionCooldown.x);
  fields("_firstSessionCooldownMaxSeconds", FirstSessionCooldown.y);
  fields("_intervalMinSeconds", Interval.x);
  fields("_intervalMaxSeconds", Interval.y);
  fields("_durationSeconds", DurationSeconds);
  fields("_gateOpenDurationSeconds", GateOpenDurationSeconds);
  fields("_speedPhases", SpeedPhases);
  fields("_botNoAttackMode", NoAttackMode);
  fields("_kingBossLevel", KingBossLevel);
  fields("_playerAttackRangeMultiplier", PlayerAttackRangeMultiplier);
  fields("_enableBossPhase", EnableBossPhase);
  fields("_phase1HpThreshold", Phase1HpThreshold);
  fields("_phase2HpThreshold", Phase2HpThreshold);
  fields("_botExplosionDelay", BotExplosionDelay);
  fields("_bossSpawnIntervalMin", BossSpawnInterval.x);
  fields("_bossSpawnIntervalMax", BossSpawnInterval.y);
  fields("_bossSpawnCount", BossSpawnCount);
  fields("_bossSpawnDelay", BossSpawnDelay);
  fields("_bossMiniBossLifetime", BossMiniBossLifetime);
  fields("_enableBotSpawn", EnableBotSpawn);
  fields("_botSpawnIntervalMin", BotSpawnInterval.x);
  fields("_botSpawnIntervalMax", BotSpawnInterval.y);
  fields("_botIdleAfterSpawnMin", BotIdleAfterSpawn.x);
  fields("_botIdleAfterSpawnMax", BotIdleAfterSpawn.y);
  fields("_botMaxPerStand", BotMaxPerStand);
  fields("_botLevel", BotLevel);
  fields("_trophyRewardCoefficient", TrophyRewardCoefficient);
  fields("_trophyRewardMinValue", TrophyRewardMinValue);
  fields("_trophyDropIntervalMin", TrophyDropInterval.x);
  fields("_trophyDropIntervalMax", TrophyDropInterval.y);
  fields("_trophyDropCountMin", TrophyDropCountMin);
  fields("_trophyDropCountMax", TrophyDropCountMax);
  fields("_trophyDropLifetimeMin", TrophyDropLifetime.x);
  fields("_trophyDropLifetimeMax", TrophyDropLifetime.y);
  fields("_trophyDropHeight", TrophyDropHeight);
  fields("_enableWeaponEquip", EnableWeaponEquip);
  fields("_weaponEvolutionKillCount", WeaponEvolutionKillCount);
  fields("_weaponEvolutions", WeaponEvolutions);
}

// Searches from the back, so the order of the list decides, not the latest start. With starts 0
// and 60, second 59 gives 0 and second 60 gives 1. With 60 listed before 0, second 70 gives 1, the
// phase that starts at 0.
int ZTL_MinigameEvent_Config::GetSpeedPhaseIndex(float elapsedSeconds) const {
  for (size_t i = SpeedPhases.size(); i > 0; --i)
    if (SpeedPhases[i - 1].StartSeconds <= elapsedSeconds) return static_cast<int>(i) - 1;
  return -1;
}

// Speed stays as it is, at 1, before the first phase and with an empty list.
float ZTL_MinigameEvent_Config::GetSpeedMultiplierAtTime(float elapsedSeconds) const {
  int index = GetSpeedPhaseIndex(elapsedSeconds);
  return index < 0 ? 1 : SpeedPhases[static_cast<size_t>(index)].SpeedMultiplier;
}

// The lower threshold is tested first, since a health below it is below the other, too. Thresholds
// belong to the later phase: by default 0.5 gives 1 and 0.33 gives 2.
int ZTL_MinigameEvent_Config::GetBossPhase(float health) const {
  if (!EnableBossPhase) return 0;
  return health <= Phase2HpThreshold ? kLastBossPhase : health <= Phase1HpThreshold ? 1 : 0;
}

// The minimum applies before rounding: by default 1 cup gives 0.22, which is raised to 1.
double ZTL_MinigameEvent_Config::RewardFor(double baseCups) const {
  return RoundToEven(std::max(TrophyRewardMinValue, baseCups * TrophyRewardCoefficient));
}

void ZTL_MinigameEvent_DataSave::SetWorldID(int id) {
  Instance().worldID = id;
  Save();
}

}  // namespace Game
