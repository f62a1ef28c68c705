/*
 * Lists a world's settings as fields, loads its scene, and picks the step bonus that a number of
 * cups allows.
 */
#include "game/speed_course/world_asset.h"

#include "engine/core/type_registry.h"
#include "game/character/player/game_static.h"
#include "game/shell/loading/loading_screen.h"

namespace Game {

REGISTER_TYPE(ZTL_World_Asset, "Game.ZTL_World_Asset", Asset);

void ZTL_World_Asset::Describe(Fields& fields) {
  fields("_worldID", _worldID);
  fields("_levelRequired", _levelRequired);
  fields("_characterSpeedAdditivePerLevel", _characterSpeedAdditivePerLevel);
  fields("_maxWorldSpeed", _maxWorldSpeed);
  fields("_adsSpeedMultiplierSteps", _adsSpeedMultiplierSteps);
  fields("_defaultBonus", _defaultBonus);
  fields("_stepBonusAssets", _stepBonusAssets);
  fields("_teleports", _teleports);
  fields("_trails", _trails);
  fields("_eventIntervalMinSeconds", _eventIntervalMinSeconds);
  fields("_eventIntervalMaxSeconds", _eventIntervalMaxSeconds);
  fields("_events", _events);
  fields("_sceneName", _sceneName);
}

bool ZTL_World_Asset::Switch(std::function<void()> onComplete) const {
  GameStatic::Reset();
  return LoadingScreen::Load(_sceneName, std::move(onComplete));
}

// Each match replaces the one before, so the result is the highest bonus only while the list is
// sorted by rising need. Needs of 0, 100 and 500 with 250 cups give the bonus for 100. Null
// entries are skipped.
Shared<ZTL_Step_Bonus_Asset> ZTL_World_Asset::GetBestStepBonus(double cups) const {
  Shared<ZTL_Step_Bonus_Asset> best;
  for (const auto& bonus : _stepBonusAssets)
    if (bonus && bonus->EntrophyRequired() <= cups) best = bonus;
  return best;
}

}  // namespace Game
