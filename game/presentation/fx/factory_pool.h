#pragma once

#include "base/core/components/config_asset.h"
#include "base/core/pool/pool_prefab.h"

namespace Game {

// The pools of the whole game's effects. Those on the list are made before the first scene.
//   Ref<PoolPrefabItem> hit = PoolPrefabGlobal::Get(Factory_Pool::FxHit());
class Factory_Pool : public Parlex::ConfigAssetSingleton<Factory_Pool> {
 public:
  using Config = Shared<Parlex::PoolPrefabConfig>;

  static const std::vector<Config>& Configs() { return Loaded()._configs; }
  static const Config& FxAttackWave() { return Loaded()._fxAttackWave; }  // of the flying carpet
  static const Config& FxShield() { return Loaded()._fxShield; }
  static const Config& FxHit() { return Loaded()._fxHit; }

  void Describe(Fields& fields) override;

 private:
  std::vector<Config> _configs;
  Config _fxAttackWave, _fxShield, _fxHit;
};

}  // namespace Game
