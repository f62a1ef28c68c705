/*
 * Gives a one-shot effect back by timer: enabling starts the particles and a delay as long as
 * their duration, whose end calls Release.
 */
#include "base/core/pool/pool_auto_release_particle.h"

#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(PoolAutoReleaseParticle, "Parlex.PoolAutoReleaseParticle", Component);

void PoolAutoReleaseParticle::Describe(Fields& fields) {
  fields("_particle", _particle);
  fields("_pool", _pool);
}

void PoolAutoReleaseParticle::OnCreate() {
  if (!_particle) _particle = GetInChildren<ParticleSystem>();
  if (_particle) _particle->Change().playOnActivation = false;
}

void PoolAutoReleaseParticle::OnEnable() {
  if (!_particle) return;
  _particle->Play();
  // An object reused early must not be released by the delay of its previous run.
  _delay.Stop();
  _delay = TweenHandle::Delay(this, _particle->GetSettings().duration, [this] { Release(); });
}

void PoolAutoReleaseParticle::OnDisable() {
  // The callback is taken out first, so one it sets while running waits for the next disable.
  if (std::function<void()> call = std::exchange(OnCompleted, nullptr)) call();
}

void PoolAutoReleaseParticle::Release() {
  Ref<SceneObject> object = &Owner();
  if (_pool)
    PoolPrefabGlobal::Release(_pool, object);
  else
    Destroy(object);
}

}  // namespace Parlex
