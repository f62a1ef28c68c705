#pragma once

#include "base/core/pool/pool_prefab.h"

namespace Game {

// Put into a scene, it makes the pools of the game's list before they are needed.
class Pool_Manager : public Parlex::MonoSingleton<Pool_Manager> {
 public:
  using Configs = std::vector<Shared<Parlex::PoolPrefabConfig>>;

  // The game supplies its list before the first scene.
  static void SetConfigs(Configs (*find)());

  bool PersistAcrossScenes() const override { return true; }
  void OnCreate() override;
};

}  // namespace Game
