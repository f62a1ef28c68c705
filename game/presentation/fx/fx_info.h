#pragma once

#include "base/core/pool/pool_prefab.h"
#include "engine/core/enum_names.h"

namespace Game {

enum class Fx_Type { PoolPrefab = 0, GlobalFx = 1 };
ENUM_NAMES(Fx_Type, PoolPrefab, GlobalFx)

// One effect that an item shows when it is used.
struct Fx_Info {
  Fx_Type Type = Fx_Type::PoolPrefab;
  Shared<Parlex::PoolPrefabConfig> PoolPrefabConfig;  // for the type PoolPrefab
  int GlobalFxId = 0;                                 // for GlobalFx: the number of its burst

  void Describe(Fields& fields) {
    fields("Type", Type);
    fields("PoolPrefabConfig", PoolPrefabConfig);
    fields("GlobalFxId", GlobalFxId);
  }
};

}  // namespace Game
