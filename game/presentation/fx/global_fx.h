#pragma once

#include <map>

#include "base/core/components/mono_singleton.h"
#include "engine/render/particle_system.h"

namespace Game {

// Short bursts of particles by number, anywhere, without making objects: each effect exists once
// below this object and emits wherever a burst is wanted.
//   GlobalFx::Play(3, hand->Position(), hand->Rotation());
class GlobalFx : public Parlex::MonoSingleton<GlobalFx> {
 public:
  struct ParticleEmitConfig {
    Ref<ParticleSystem> particleSystem;  // of the template; entries count in the same order
    int emitCount = 50;
    Vec3 positionOffset{0, 0, 0};
    Vec3 rotationOffset{0, 0, 0};  // degrees
    void Describe(Fields& fields);
  };
  struct FxData {
    int id = 0;
    Ref<SceneObject> fxPrefab;
    std::vector<ParticleEmitConfig> particleConfigs;  // systems without one emit 50
    void Describe(Fields& fields);
  };

  static void Play(int id, const Vec3& position) { Emit(id, position, Quat(1, 0, 0, 0), 1); }
  static void Play(int id, const Vec3& position, const Quat& rotation) {
    Emit(id, position, rotation, 1);
  }
  static void Play(int id, const Vec3& position, float multiplier) {  // of the particles' numbers
    Emit(id, position, Quat(1, 0, 0, 0), multiplier);
  }
  static bool HasFx(int id);
  static void ClearFx(int id);
  static void ClearAll();

  bool PersistAcrossScenes() const override { return true; }
  void Describe(Fields& fields) override { fields("fxDatabase", fxDatabase); }
  void OnCreate() override;

 private:
  struct CachedFx {
    struct Part {
      Ref<ParticleSystem> system;
      ParticleEmitConfig emit;
    };
    Ref<SceneObject> instance;
    std::vector<Part> parts;
  };

  static void Emit(int id, const Vec3& position, const Quat& rotation, float multiplier);
  void Cache(const FxData& data);

  std::vector<FxData> fxDatabase;
  std::map<int, CachedFx> _fxCache;
};

}  // namespace Game
