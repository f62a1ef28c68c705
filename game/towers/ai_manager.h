#pragma once

#include "engine/core/task.h"
#include "engine/scene/component.h"
#include "game/npc/ai_types.h"

namespace Game {

class AI;
struct Event_AI_ConstructAllowed;

// Fills a level with the NPCs of its minigame, one after another, as soon as the level allows it.
class AI_Manager : public Component {
 public:
  void Describe(Fields& fields) override { fields("_prefab", _prefab); }
  void OnCreate() override;
  void OnDestroy() override { DestroySpawned(); }

 private:
  void OnConstructAllowed(const Event_AI_ConstructAllowed*);
  Task<> SpawnAll();
  Ref<AI> Spawn(AI_Type type);
  void DestroySpawned();

  Ref<SceneObject> _prefab;
  std::vector<Ref<AI>> _list;
  Task<> _spawning;
};

}  // namespace Game
