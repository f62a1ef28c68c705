/*
 * Fills the running minigame with AI characters. When the construct event arrives, the manager
 * stops the spawning under way, destroys the AIs it made and starts anew, placing them one by one
 * at waypoints. _list holds what was spawned, so that the next event can clear it away.
 */
#include "game/towers/ai_manager.h"

#include "base/ui/extensions/extensions_list.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/checkpoint/character_checkpoint.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/checkpoint/free_place.h"
#include "game/hub/factory_minigame.h"
#include "game/npc/ai.h"
#include "game/npc/ai_waypoint.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/shell_events.h"
#include "game/towers/monster_tower/monster_tower_ai.h"

namespace Game {

REGISTER_TYPE(AI_Manager, "Game.AI_Manager", Component);

constexpr double kSpawnInterval = 3;  // seconds

void AI_Manager::OnCreate() {
  Parlex::StaticBus<Event_AI_ConstructAllowed>::Subscribe(this, &AI_Manager::OnConstructAllowed);
}

void AI_Manager::OnConstructAllowed(const Event_AI_ConstructAllowed*) {
  // Stopped first, or the old task would go on adding to the list that is cleared next.
  _spawning.Stop();
  DestroySpawned();
  _spawning = SpawnAll();
}

Task<> AI_Manager::SpawnAll() {
  Shared<Minigame_Selection_Asset> game = Factory_Minigame::Get(Minigame_Static::Type().Value());
  if (!game) co_return;
  // Held by value, since the loop sleeps between spawns. Groups of 2 and 1 appear at 0, 3 and 6
  // seconds.
  const AI_Spawn_Config::Groups groups = game->AISpawnConfig().Get();
  for (const auto& [type, count] : groups)
    for (int i = 0; i < count; ++i) {
      _list.push_back(Spawn(type));
      co_await WaitSeconds(kSpawnInterval);
    }
}

// Makes the nearest checkpoint its own, since it has not passed any on the way up.
static void PutAt(Character& character, const Vec3& place) {
  character.Revive(place, {1, 0, 0, 0});
  if (Ref<ICheckpoint> checkpoint = Checkpoint_Static::GetCheckpointNearest(place))
    if (character.Checkpoint()) character.Checkpoint()->Now().SetValue(checkpoint->Index());
}

Ref<AI> AI_Manager::Spawn(AI_Type type) {
  Ref<AI> made = CloneObject(_prefab)->GetInChildren<AI>(true);
  made->SetType(type);
  const auto& waypoints = AI_Waypoint_Manager::Waypoints();
  const auto draw = [&] { return ExtensionsList::GetRandom(waypoints)->GetTransform().Position(); };
  // Without a free place any random waypoint serves; without waypoints the clone stays where it
  // was made.
  if (!waypoints.empty()) PutAt(*made->Character(), FreePlace::Find(draw).value_or(draw()));
  if (Minigame_Static::Type().Value() == Minigame_Type::MonsterTower)
    made->Owner().Add<Monster_Tower_AI>();
  return made;
}

void AI_Manager::DestroySpawned() {
  for (const Ref<AI>& npc : _list) {
    // An AI may have been destroyed elsewhere meanwhile. Its character's object is destroyed
    // separately, before its own.
    if (!npc) continue;
    if (npc->Character()) Destroy(Ref<SceneObject>(&npc->Character()->Owner()));
    Destroy(Ref<SceneObject>(&npc->Owner()));
  }
  _list.clear();
}

}  // namespace Game
