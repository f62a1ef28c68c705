/*
 * Loads the settings that NPCs share and answers how likely they are to attack the player.
 * OnInitialize turns the two authored lists of overrides into maps, and RateNow looks up the
 * current minigame in one of them or falls back to the general rate. One pair of list and rate
 * serves battle areas, the other is for use elsewhere.
 */
#include "game/npc/factory_ai.h"

#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "game/character/attack/character_other_detector.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

REGISTER_TYPE(Factory_AI, "Game.Factory_AI", Asset);

// Hands over the function and not a rate, so that each call looks up the minigame of that moment.
static const StartHook s_holdsBack(StartMoment::BeforeFirstScene, [] {
  Character_OtherDetector::ProbAttackPlayer = &Factory_AI::AIProbAttackPlayer;
});

void Factory_AI::Describe(Fields& fields) {
  fields("_avoidanceLayerCharacter", _avoidanceLayerCharacter);
  fields("_avoidanceLayerObstacle", _avoidanceLayerObstacle);
  fields("_attackRangeOverlapse", _attackRangeOverlapse);
  fields("_teleportIfFartherThan", _teleportIfFartherThan);
  fields("_aiProbAttackPlayer", _aiProbAttackPlayer);
  fields("_aiProbAttackPlayerOnBattleArea", _aiProbAttackPlayerOnBattleArea);
  fields("_parkourRangedWeaponChance", _parkourRangedWeaponChance);
  fields("_minigameProbOverrides", _minigameProbOverrides);
  fields("_minigameProbOverridesOnBattle", _minigameProbOverridesOnBattle);
  fields("_prefab", _prefab);
}

void Factory_AI::MinigameProbOverride::Describe(Fields& fields) {
  fields("Minigame", minigame);
  fields("Rate", rate);
}

// Later lookups read only these maps, so a change to the lists has no effect until this runs
// again.
void Factory_AI::OnInitialize() {
  _minigameProbOverridesMap = RatesOf(_minigameProbOverrides);
  _minigameProbOverridesOnBattleMap = RatesOf(_minigameProbOverridesOnBattle);
}

Factory_AI::Rates Factory_AI::RatesOf(const Overrides& overrides) {
  Rates rates;
  // If a minigame is listed twice the later entry wins. A rate of 1.5 becomes 1.
  for (const MinigameProbOverride& entry : overrides) rates[entry.minigame] = Clamp01(entry.rate);
  return rates;
}

float Factory_AI::RateNow(const Rates& rates, float otherwise) {
  auto found = rates.find(Minigame_Static::Type().Value());
  return found == rates.end() ? otherwise : found->second;
}

float Factory_AI::AIProbAttackPlayer() {
  return RateNow(Loaded()._minigameProbOverridesMap, Loaded()._aiProbAttackPlayer);
}
float Factory_AI::AIProbAttackPlayerOnBattleArea() {
  return RateNow(Loaded()._minigameProbOverridesOnBattleMap,
                 Loaded()._aiProbAttackPlayerOnBattleArea);
}

}  // namespace Game
