#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/pool/pool_prefab.h"
#include "engine/core/task.h"
#include "engine/physics/contact.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/timed_event/event_part.h"

namespace Game {

// Lets cups rain into a box while the timed event runs.
class ZTL_MinigameEvent_TrophySpawner : public ZTL_MinigameEvent_Part {
 public:
  void Describe(Fields& fields) override;

 protected:
  void OnEventStart(const Shared<ZTL_MinigameEvent_Config>& config) override;
  void OnEventEnd() override { _loop.Stop(); }

 private:
  Task<> SpawnLoop();
  void SpawnWave();

  Shared<Parlex::PoolPrefabConfig> _trophyOrbPool;
  Ref<BoxCollider> _spawnZone;
  Bounds _bounds;
  Shared<ZTL_MinigameEvent_Config> _config;
  Task<> _loop;
};

// A cup that falls, bounces and waits for the player. The more it is worth the larger it is.
class ZTL_MinigameEvent_TrophyOrb : public Component, public IContactReceiver {
 public:
  struct Drop {
    double value = 0, smallest = 0, largest = 0;  // of its wave, in cups
    float lifetime = 0, groundY = 0;
  };
  void Init(const Shared<Parlex::PoolPrefabConfig>& pool, const Drop& drop);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDisable() override;
  void OnTriggerEnter(const Contact& contact) override;

 private:
  void Fall();
  void Release();
  void OnEventEnd(const Event_ZTL_MinigameEvent_End*);

  float _fallSpeed = 8;
  Ref<SceneObject> _effectCollect, _effectDestroy;
  Shared<Parlex::Audio::AudioConfig> _audioCollect;
  Ref<Transform> _centerModel;
  int _bounceCount = 3;
  float _bounceHeightRatio = 0.4f;

  Shared<Parlex::PoolPrefabConfig> _pool;
  Drop _drop;
  float _elapsed = 0, _scale = 1;
  bool _collected = false, _landed = false, _pendingRelease = false;
  int _bouncesRemaining = 0;
  float _velocityY = 0;
};

}  // namespace Game
