#pragma once

#include "base/core/components/config_asset.h"
#include "base/core/pool/pool_prefab.h"

namespace Game {

// How long fire, ice and poison last, and the effects of deaths and hard landings.
class Factory_Effect : public Parlex::ConfigAssetSingleton<Factory_Effect> {
 public:
  static float BurnKillDelay() { return Loaded()._burnKillDelay; }  // seconds, as those below
  static float FreezeDuration() { return Loaded()._freezeDuration; }
  static float PoisonDuration() { return Loaded()._poisonDuration; }
  static Shared<Parlex::PoolPrefabConfig> FxDeath() { return Loaded()._fxDeath; }
  static Shared<Parlex::PoolPrefabConfig> FxLanding() { return Loaded()._fxLanding; }

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Effect>;
  float _burnKillDelay = 1, _freezeDuration = 8, _poisonDuration = 5;
  Shared<Parlex::PoolPrefabConfig> _fxDeath, _fxLanding;
};

}  // namespace Game
