/*
 * Clones each effect's template once and lets that one copy emit every burst of it. OnCreate
 * passes the entries of fxDatabase to Cache, which silences the copy's particle systems and stores
 * them with their settings in _fxCache by id. The static calls reach that map through Instance(),
 * so without an instance nothing plays.
 */
#include "game/presentation/fx/global_fx.h"

#include <cmath>

#include "engine/core/log.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(GlobalFx, "Game.GlobalFx", Parlex::MonoBase);

namespace {
constexpr int kMostParticles = 5000;  // of one system
}

void GlobalFx::ParticleEmitConfig::Describe(Fields& fields) {
  fields("particleSystem", particleSystem);
  fields("emitCount", emitCount);
  fields("positionOffset", positionOffset);
  fields("rotationOffset", rotationOffset);
}

void GlobalFx::FxData::Describe(Fields& fields) {
  fields("id", id);
  fields("fxPrefab", fxPrefab);
  fields("particleConfigs", particleConfigs);
}

void GlobalFx::OnCreate() {
  MonoSingleton::OnCreate();
  // Any other copy of this component leaves its cache empty, since the static calls read the one
  // behind Instance().
  if (!IsTheInstance()) return;
  for (const FxData& data : fxDatabase) Cache(data);
}

void GlobalFx::Cache(const FxData& data) {
  std::string number = std::to_string(data.id), about = "[GlobalFx] FX ID " + number;
  if (!data.fxPrefab) return Log::Warning(about + " has no template.", this);

  CachedFx fx;
  fx.instance = Clone(data.fxPrefab, {.parent = &GetTransform()});
  fx.instance->SetName("FX_" + number + "_" + data.fxPrefab->Name());
  for (const auto& system : fx.instance->GetAllInChildren<ParticleSystem>(true)) {
    // Bursts of one effect share this system, so the limit covers the particles of several bursts
    // together.
    system->Change().maximumCount = kMostParticles;
    system->Change().playOnActivation = false;
    system->Stop(ParticleStop::Clear);
    // parts.size() is the index of the current system, as it grows by one each turn: with 2
    // configs and 3 systems, the third gets the default.
    bool isConfigured = fx.parts.size() < data.particleConfigs.size();
    fx.parts.push_back(
        {system, isConfigured ? data.particleConfigs[fx.parts.size()] : ParticleEmitConfig()});
  }
  if (fx.parts.empty()) {
    Log::Warning(about + " has no particle systems.", this);
    return Destroy(fx.instance);
  }
  Log::Info("[GlobalFx] Cached FX ID " + number + " with " + std::to_string(fx.parts.size()) +
            " particle systems");
  _fxCache[data.id] = std::move(fx);
}

void GlobalFx::Emit(int id, const Vec3& position, const Quat& rotation, float multiplier) {
  Ref<GlobalFx> player = Instance();
  if (!player) return Log::Warning("[GlobalFx] Instance not available!");
  auto found = player->_fxCache.find(id);
  if (found == player->_fxCache.end())
    return Log::Warning("[GlobalFx] FX ID " + std::to_string(id) + " not found in cache!");
  // Counts are rounded, halves to the even number by default: 50 with a multiplier of 0.25 is 12.5
  // and emits 12.
  for (const auto& [system, emit] : found->second.parts)
    if (system)
      system->Emit(
          static_cast<int>(std::nearbyint(static_cast<float>(emit.emitCount) * multiplier)),
          position + rotation * emit.positionOffset, rotation * EulerDegrees(emit.rotationOffset));
}

bool GlobalFx::HasFx(int id) {
  Ref<GlobalFx> player = Instance();
  return player && player->_fxCache.contains(id);
}

void GlobalFx::ClearFx(int id) {
  // Also ensures that the [] below finds an entry and adds none, as ClearAll is walking the same
  // map when it calls this.
  if (!HasFx(id)) return;
  for (const CachedFx::Part& part : Instance()->_fxCache[id].parts)
    if (part.system) part.system->Clear();
}

void GlobalFx::ClearAll() {
  if (Ref<GlobalFx> player = Instance())
    for (const auto& [id, fx] : player->_fxCache) ClearFx(id);
}

}  // namespace Game
