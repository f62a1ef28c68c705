#pragma once

#include "base/core/pool/pool_prefab.h"
#include "engine/core/task.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/timed_event/event_part.h"

namespace Game {

class AI;
class ZTL_AI;
class ZTL_MinigameEvent_MiniBoss;

// Sends out mini-bosses, a few at a time, until the boss itself gets up.
class ZTL_MinigameEvent_BotStand : public ZTL_MinigameEvent_Part {
 public:
  void OnBotDestroyed(const ZTL_MinigameEvent_MiniBoss* bot);

  void Describe(Fields& fields) override;
  void OnStart() override;

 protected:
  void OnEventStart(const Shared<ZTL_MinigameEvent_Config>& config) override;
  void OnEventEnd() override { _loop.Stop(); }

 private:
  void OnBossPhaseChange(const Event_ZTL_MinigameEvent_BossPhaseChange* event);
  Task<> SpawnLoop();
  void SpawnBot();
  Ref<ZTL_MinigameEvent_MiniBoss> MakeBot(const Vec3& place) const;

  Ref<SceneObject> _botPrefab;  // used if there is no pool
  Shared<Parlex::PoolPrefabConfig> _miniBossPool;
  std::vector<Ref<Transform>> _spawnPoints;  // none: at the stand itself
  Ref<SceneObject> _effectSpawnBoss;

  Shared<ZTL_MinigameEvent_Config> _config;
  std::vector<Ref<ZTL_MinigameEvent_MiniBoss>> _activeBots;
  Task<> _loop;
};

// Fills the zone of the event with racers who walk about.
class ZTL_MinigameEvent_NpcSpawner : public ZTL_MinigameEvent_Part {
 public:
  void Describe(Fields& fields) override;
  void OnDestroy() override { DestroyAll(); }

 protected:
  void OnEventStart(const Shared<ZTL_MinigameEvent_Config>& config) override;
  void OnEventEnd() override { DestroyAll(); }

 private:
  Task<> Arrive();
  void DestroyAll();
  Task<> RoamLoop(Ref<ZTL_AI> npc);

  Ref<ZTL_AI> _npcPrefab;
  int _count = 5;
  float _roamIdleMin = 0.5f, _roamIdleMax = 2, _roamTimeout = 10;  // seconds
  float _reachedDistance = 1.5f;

  Task<> _arrival;
  std::vector<std::pair<Ref<ZTL_AI>, Task<>>> _npcs;
};

// Keeps an NPC's hands empty, whatever it picks up.
class ZTL_MinigameEvent_AI_Renderer : public Parlex::MonoCachedHub<AI> {
 public:
  void OnCreate() override;
  void OnStart() override { DropItem(); }

 private:
  void DropItem();
};

}  // namespace Game
