/*
 * When created, fetches the configurations through the function given to SetConfigs, logs those
 * that do not fit their template or capacity, and passes the list on to PoolPrefabGlobal::Init.
 * SetConfigs must have run by then, or no pools are made here.
 */
#include "base/core/pool/pool_manager.h"

#include "engine/core/log.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Pool_Manager, "Game.Pool_Manager", Parlex::MonoBase);

namespace {
RunStatic<Pool_Manager::Configs (*)()> s_findConfigs;
}

void Pool_Manager::SetConfigs(Configs (*find)()) { *s_findConfigs = find; }

void Pool_Manager::OnCreate() {
  MonoSingleton::OnCreate();
  if (!IsTheInstance()) return;
  Configs configs = *s_findConfigs ? (*s_findConfigs)() : Configs();
  if (configs.empty()) {
    Log::Warning("Pool_Manager: No pool configs found. Skip init.");
    return;
  }
  // This loop just reports. With a prewarm of 5 and a maximum of 3 the entry is still passed on,
  // and its pool clamps to 3.
  for (const auto& config : configs) {
    if (!config || !config->Prefab()) continue;
    if (config->PoolCapacityMax() < config->PoolPrewarm())
      Log::Warning("Pool_Manager: Invalid prewarm on config " + config->Name() +
                   ". Prewarm=" + std::to_string(config->PoolPrewarm()) +
                   ", Max=" + std::to_string(config->PoolCapacityMax()) + ".");
    if (!config->Prefab()->Get<Parlex::PoolPrefabItem>())
      Log::Error("Pool_Manager: Prefab " + config->Prefab()->Name() + " in config " +
                 config->Name() + " is missing PoolPrefabItem component.");
  }
  Parlex::PoolPrefabGlobal::Init(configs);
}

}  // namespace Game
