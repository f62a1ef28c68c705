/*
 * Registers the pool asset and gives the pool manager a function instead of the list, so the asset
 * is read when the manager calls that function.
 */
#include "game/presentation/fx/factory_pool.h"

#include "base/core/pool/pool_manager.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"

namespace Game {

REGISTER_TYPE(Factory_Pool, "Game.Factory_Pool", Asset);

static const StartHook s_handDown(StartMoment::BeforeFirstScene, [] {
  Pool_Manager::SetConfigs([] { return Factory_Pool::Configs(); });
});

void Factory_Pool::Describe(Fields& fields) {
  fields("_configs", _configs);
  fields("_fxAttackWave", _fxAttackWave);
  fields("_fxShield", _fxShield);
  fields("_fxHit", _fxHit);
}

}  // namespace Game
