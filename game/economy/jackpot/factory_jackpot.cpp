/*
 * Ties the jackpot settings to their names in the asset and lets the player's level unlock the
 * rates. After the first scene, BootstrapRateUnlock starts to follow the level. Each value goes to
 * Data_Jackpot, which remembers that the needed level was reached.
 */
#include "game/economy/jackpot/factory_jackpot.h"

#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "game/economy/jackpot/data_jackpot.h"
#include "game/shell/save/data_zoomtile.h"

namespace Game {

REGISTER_TYPE(Factory_Jackpot, "Game.Factory_Jackpot", Asset);

static const StartHook s_start(StartMoment::AfterFirstScene, &Factory_Jackpot::BootstrapRateUnlock);

void Factory_Jackpot::Describe(Fields& fields) {
  fields("_pool", _pool);
  fields("_rollDuration", _rollDuration);
  fields("_startDelay", _startDelay);
  fields("_endDelay", _endDelay);
  fields("_scrollSpeed", _scrollSpeed);
  fields("_idleScrollSpeedRange", _idleScrollSpeedRange);
  fields("_idleResumeMaxDuration", _idleResumeMaxDuration);
  fields("_noRewardRate", _noRewardRate);
  fields("_doubleRate", _doubleRate);
  fields("_tripleRate", _tripleRate);
  fields("_originalRateUnlockLevel", _originalRateUnlockLevel);
  fields("_freeSpinsPerDay", _freeSpinsPerDay);
}

void Factory_Jackpot::BootstrapRateUnlock() {
  Parlex::DataValue<int>& level = Data_Zoomtile::Level();
  // Removed first, so that a second call doesn't add the handler twice.
  level.OnValueChanged.Remove(&Factory_Jackpot::HandleLevelChanged);
  level.OnValueChanged.Add(&Factory_Jackpot::HandleLevelChanged);
  // A level reached earlier counts at once, without waiting for a change.
  HandleLevelChanged(level.Value());
}

void Factory_Jackpot::HandleLevelChanged(const int& level) {
  Data_Jackpot::RecordOriginalRatesUnlock(level);
}

}  // namespace Game
