#pragma once

#include "base/core/pool/pool_prefab.h"
#include "engine/render/particle_system.h"
#include "game/character/item/tornado.h"

namespace Game {

// A vortex that grows, travels over the ground, fades and goes back to its pool.
class Fx_Tornado : public Component {
 public:
  // A speed below 0 is the default one. It stays on the ground, whatever the direction.
  void Play(const Vec3& start, const Vec3& direction, float activeDuration, float fadeDuration,
            float scale, float moveSpeed = -1);
  void SetOwner(const Ref<Character>& owner);
  void CancelPlay() { _playCts.Cancel(); }

  void Describe(Fields& fields) override;
  void OnDisable() override;

 private:
  Task<> Travel(Vec3 velocity, float activeDuration, float fadeDuration, CancelToken token);
  Task<> ReturnWhenFrameEnds(CancelToken token);
  void Return();

  Ref<Tornado> _tornado;
  Ref<ParticleSystem> _particle;
  Shared<Parlex::PoolPrefabConfig> _pool;  // without one it only hides
  float _defaultMoveSpeed = 30;
  float _scaleUpDurationPercent = 0.3f;
  CancelToken _playCts;
  float _targetScale = 1;
  bool _isPlaying = false;
};

}  // namespace Game
