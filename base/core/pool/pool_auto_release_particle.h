#pragma once

#include "base/core/pool/pool_prefab.h"
#include "engine/render/particle_system.h"
#include "engine/tween/tween_handle.h"

namespace Parlex {

// Plays its particles whenever it is enabled and goes back to its pool when they have been emitted.
class PoolAutoReleaseParticle : public MonoCached {
 public:
  std::function<void()> OnCompleted;  // at the next disable, once

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Release();

  Ref<ParticleSystem> _particle;   // the first below it when none is set
  Shared<PoolPrefabConfig> _pool;  // without a pool it is destroyed
  TweenHandle _delay;
};

}  // namespace Parlex
