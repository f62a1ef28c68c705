#pragma once

#include "base/core/pool/pool_prefab.h"
#include "engine/animation/animator.h"
#include "engine/core/task.h"
#include "engine/physics/contact.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/timed_event/event_part.h"

namespace Game {

class AI;
class Character;
class Character_Skin;
class ZTL_AI;

// The boss of the timed event. It kills by touch, but sits out of reach on its chair; when little
// health is left it gets up, walks its rounds and drops mini-bosses. Only time can beat it.
class ZTL_MinigameEvent_Boss : public ZTL_MinigameEvent_Part, public IContactReceiver {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnTriggerEnter(const Contact& contact) override;

 protected:
  void OnEventStart(const Shared<ZTL_MinigameEvent_Config>& config) override;
  void OnEventEnd() override;

 private:
  void OnBossPhaseChange(const Event_ZTL_MinigameEvent_BossPhaseChange* event);
  void SetPhase(int phase);
  void SetHighlight(bool on);
  void OnSkinLoaded(Ref<Character_Skin> skin);
  void SetAnimatorController(const Shared<AnimationController>& controller);

  Task<> SitDown();
  void PutBack();
  Task<> GetUp();
  void StopWalking();
  Task<> Walk();
  Task<> DropWaves();
  void SpawnMiniBoss();
  size_t NearestWaypoint() const;
  Vec3 Place() const;
  Ref<AI> Brain() const;

  Ref<Collider> _instantKillHitbox;
  Ref<SceneObject> _chairObj;
  std::vector<Ref<Transform>> _waypoints;
  Shared<Parlex::PoolPrefabConfig> _miniBossPool;
  Ref<SceneObject> _effectSpawnBoss;
  Ref<ZTL_AI> _ztlAI;
  Ref<Character> _character;
  Ref<Animator> _animator;  // none: its character's
  Shared<AnimationController> _animatorControllerIdle, _animatorControllerNormal;

  Shared<ZTL_MinigameEvent_Config> _config;
  Vec3 _spawnPosition{0, 0, 0};
  Quat _spawnRotation{1, 0, 0, 0};
  bool _highlightActive = false;
  Task<> _walk, _waves;
};

}  // namespace Game
