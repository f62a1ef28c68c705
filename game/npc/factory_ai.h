/*
 * Gives static access to one loaded asset with the settings of all NPCs, so callers need no
 * instance. The authored fields are the ones named in Describe; the two maps are derived from them
 * in OnInitialize. The attack rates depend on the minigame and are looked up on each call.
 */
#pragma once

#include <map>

#include "base/core/components/config_asset.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_object.h"
#include "game/shell/minigame/minigame_type.h"

namespace Game {

// What all NPCs have in common.
class Factory_AI : public Parlex::ConfigAssetSingleton<Factory_AI> {
 public:
  static LayerMask AvoidanceLayerCharacter() { return Loaded()._avoidanceLayerCharacter; }
  static LayerMask AvoidanceLayerObstacle() { return Loaded()._avoidanceLayerObstacle; }
  static float AttackRangeOverlapse() { return Loaded()._attackRangeOverlapse; }  // metres
  static int TeleportIfFartherThan() { return Loaded()._teleportIfFartherThan; }  // checkpoints
  // Limited to 0 to 1 on reading, whatever was authored.
  static float ParkourRangedWeaponChance() { return Clamp01(Loaded()._parkourRangedWeaponChance); }
  static const Ref<SceneObject>& Prefab() { return Loaded()._prefab; }  // a warrior

  // How likely an NPC is to attack the player, in the minigame that is being played.
  static float AIProbAttackPlayer();
  // Area_Battle asks for this only when it has no rate of its own.
  static float AIProbAttackPlayerOnBattleArea();

  void Describe(Fields& fields) override;

 protected:
  void OnInitialize() override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_AI>;

  struct MinigameProbOverride {
    Minigame_Type minigame{};
    float rate = 0;
    void Describe(Fields& fields);
  };
  using Overrides = std::vector<MinigameProbOverride>;
  using Rates = std::map<Minigame_Type, float>;
  static Rates RatesOf(const Overrides& overrides);
  static float RateNow(const Rates& rates, float otherwise);

  LayerMask _avoidanceLayerCharacter, _avoidanceLayerObstacle;
  float _attackRangeOverlapse = 5;
  int _teleportIfFartherThan = 5;
  // Used when the current minigame has no entry in the matching map.
  float _aiProbAttackPlayer = 0.5f, _aiProbAttackPlayerOnBattleArea = 0.7f;
  float _parkourRangedWeaponChance = 0.15f;
  Overrides _minigameProbOverrides, _minigameProbOverridesOnBattle;
  // Not described as fields, because they can be rebuilt from the lists above.
  Rates _minigameProbOverridesMap, _minigameProbOverridesOnBattleMap;
  Ref<SceneObject> _prefab;
};

}  // namespace Game
