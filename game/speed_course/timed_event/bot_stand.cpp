/*
 * Supplies the timed event with its moving characters: mini-bosses sent out by a stand, and racers
 * that roam the zone. Both are driven by coroutines held in Task members, which start with the
 * event and are stopped when it ends. The stand's list of live bots limits how many are out at
 * once, so a bot that is gone has to leave that list before another can take its place. A separate
 * component makes an NPC release what it holds.
 */
#include "game/speed_course/timed_event/bot_stand.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/extensions/extensions_list.h"
#include "base/ui/extensions/extensions_vector.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/navigation/navigation_mesh.h"
#include "game/character/character.h"
#include "game/character/character_extensions.h"
#include "game/character/skin/character_renderer.h"
#include "game/npc/ai.h"
#include "game/npc/ai_follow_waypoint.h"
#include "game/shell/device/device_policy.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/effect_copy.h"
#include "game/speed_course/racers/zoomtile_ai.h"
#include "game/speed_course/timed_event/event_config.h"
#include "game/speed_course/timed_event/event_zone.h"
#include "game/speed_course/timed_event/mini_boss.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_MinigameEvent_BotStand, "Game.ZTL_MinigameEvent_BotStand", Component);
REGISTER_TYPE(ZTL_MinigameEvent_NpcSpawner, "Game.ZTL_MinigameEvent_NpcSpawner", Component);
REGISTER_TYPE(ZTL_MinigameEvent_AI_Renderer, "Game.ZTL_MinigameEvent_AI_Renderer", MonoCached);

// ---- Mini-bosses

void ZTL_MinigameEvent_BotStand::Describe(Fields& fields) {
  fields("_botPrefab", _botPrefab);
  fields("_miniBossPool", _miniBossPool);
  fields("_spawnPoints", _spawnPoints);
  fields("_effectSpawnBoss", _effectSpawnBoss);
}

void ZTL_MinigameEvent_BotStand::OnStart() {
  Parlex::StaticBus<Event_ZTL_MinigameEvent_BossPhaseChange>::Subscribe(
      this, &ZTL_MinigameEvent_BotStand::OnBossPhaseChange);
  ZTL_MinigameEvent_Part::OnStart();
}

void ZTL_MinigameEvent_BotStand::OnEventStart(const Shared<ZTL_MinigameEvent_Config>& config) {
  // A loop that is running is left alone, so a repeated start doesn't double the spawning. The
  // phase is checked too, because a change to the last phase that came before this start can no
  // longer stop the loop.
  if (_loop.IsRunning() || !config->EnableBotSpawn ||
      ZTL_Static::Now().MinigameEventBossPhase.Value() == kLastBossPhase)
    return;
  _config = config;
  _loop = SpawnLoop();
}

void ZTL_MinigameEvent_BotStand::OnBossPhaseChange(
    const Event_ZTL_MinigameEvent_BossPhaseChange* event) {
  if (event->phase == kLastBossPhase) _loop.Stop();
}

Task<> ZTL_MinigameEvent_BotStand::SpawnLoop() {
  for (;;) {
    // Bots destroyed without a call to OnBotDestroyed leave null references, which would otherwise
    // hold their places under the cap for good.
    std::erase_if(_activeBots, [](const auto& bot) { return !bot; });
    // One bot at most per round: with a cap of 3 and one bot alive, the stand needs two rounds,
    // with a random wait between them, to be full again.
    if (static_cast<int>(_activeBots.size()) < _config->BotMaxPerStand) SpawnBot();
    co_await WaitSeconds(
        static_cast<double>(ExtensionsVector2::RandomWithin(_config->BotSpawnInterval)));
  }
}

// Takes the bot from the pool if one is configured, else clones the prefab. A pool that yields
// nothing doesn't fall back to the prefab; the result is then null, as it is when the object made
// holds no mini-boss.
Ref<ZTL_MinigameEvent_MiniBoss> ZTL_MinigameEvent_BotStand::MakeBot(const Vec3& place) const {
  Ref<SceneObject> made;
  if (_miniBossPool) {
    Ref<Parlex::PoolPrefabItem> item = Parlex::PoolPrefabGlobal::Get(_miniBossPool);
    if (item) made = &item->Owner();
  } else if (_botPrefab) {
    made = ExtensionsGameObject::Create(_botPrefab, place, GetTransform().Rotation());
    made->SetActive(true);
  }
  Ref<ZTL_MinigameEvent_MiniBoss> bot =
      made ? made->GetInChildren<ZTL_MinigameEvent_MiniBoss>(true) : nullptr;
  if (bot) bot->SetPool(_miniBossPool);
  return bot;
}

void ZTL_MinigameEvent_BotStand::SpawnBot() {
  const Ref<Transform> point =
      _spawnPoints.empty() ? Ref(&GetTransform()) : ExtensionsList::GetRandom(_spawnPoints);
  const Vec3 place = point->Position();
  Ref<ZTL_MinigameEvent_MiniBoss> bot = MakeBot(place);
  if (!bot) return;
  bot->Init(_config, place, ZTL_MiniBoss_Behavior::Roam, 0);
  bot->SetOwnerStand(this);
  _activeBots.push_back(bot);
  PlayEffect(_effectSpawnBoss, place, kSpawnEffectSeconds);
}

// Frees the bot's place at once. This matters for pooled bots: one that goes back to its pool
// isn't destroyed, so the purge of null references in SpawnLoop would not catch it. A bot that
// isn't in the list changes nothing.
void ZTL_MinigameEvent_BotStand::OnBotDestroyed(const ZTL_MinigameEvent_MiniBoss* bot) {
  std::erase_if(_activeBots, [bot](const auto& own) { return own == bot; });
}

// ---- Racers

void ZTL_MinigameEvent_NpcSpawner::Describe(Fields& fields) {
  fields("_npcPrefab", _npcPrefab);
  fields("_count", _count);
  fields("_roamIdleMin", _roamIdleMin);
  fields("_roamIdleMax", _roamIdleMax);
  fields("_roamTimeout", _roamTimeout);
  fields("_reachedDistance", _reachedDistance);
}

void ZTL_MinigameEvent_NpcSpawner::OnEventStart(const Shared<ZTL_MinigameEvent_Config>&) {
  // Racers already present, or an arrival still waiting for the ground, make a repeated start do
  // nothing.
  if (_npcPrefab && _npcs.empty() && !_arrival.IsRunning()) _arrival = Arrive();
}

Task<> ZTL_MinigameEvent_NpcSpawner::Arrive() {
  auto isGroundKnown = [] {
    return !NavigationMesh::Current() || NavigationMesh::Current()->IsReady();
  };
  co_await WaitUntil(isGroundKnown);  // without known ground all would appear in the middle
  const Ref<ZTL_MinigameEvent_Zone> zone = ZTL_MinigameEvent_Zone::Instance();
  // The device policy adjusts the configured count, so the number that appears can differ from
  // _count.
  for (int i = DevicePolicy::ScaleAICount(_count); i > 0; --i) {
    Ref<ZTL_AI> npc = ExtensionsGameObject::Create(
        _npcPrefab, zone ? zone->GetRandomPointOnNavMesh() : GetTransform().Position(),
        Quat(1, 0, 0, 0));
    npc->Owner().SetActive(true);
    // The task is stored beside its racer so that DestroyAll can end each walk together with the
    // racer it steers.
    _npcs.emplace_back(npc, RoamLoop(npc));
  }
}

void ZTL_MinigameEvent_NpcSpawner::DestroyAll() {
  // Stopped first, since an arrival still waiting would fill the list again after it was emptied.
  _arrival.Stop();
  for (auto& [npc, loop] : _npcs) {
    loop.Stop();
    if (npc) Destroy(Ref<SceneObject>(&npc->Owner()));
  }
  _npcs.clear();
}

// Walks one racer to a random place, lets it stand for a random while and starts over. A walk ends
// near the target or at the timeout, so a racer that is stuck gives up: with the defaults, within
// 1.5 units or after 10 seconds.
Task<> ZTL_MinigameEvent_NpcSpawner::RoamLoop(Ref<ZTL_AI> npc) {
  auto isReady = [&npc] { return !npc || npc->IsInitialized(); };  // and has its waypoint follower
  co_await WaitUntil(isReady);
  if (!npc) co_return;
  Ref<AI> brain = npc->AI();
  // Removed so that waypoints can't compete with the targets chosen below.
  if (brain->FollowWaypoint()) Destroy(Ref<Component>(brain->FollowWaypoint()));
  while (brain) {
    auto place = [&brain] { return brain->Character()->GetTransform().Position(); };
    const Vec3 target = ZTL_MinigameEvent_Zone::RandomPlace(place());
    brain->Chase(target);
    // The racer may be destroyed during the wait, so brain is tested before place() uses it, and
    // once more after the loop.
    for (float elapsed = 0;
         brain && elapsed < _roamTimeout && glm::distance(place(), target) >= _reachedDistance;
         elapsed += Clock::Delta())
      co_await WaitNextFrame();
    if (!brain) co_return;
    brain->Idle();
    co_await WaitSeconds(
        static_cast<double>(ExtensionsVector2::RandomWithin({_roamIdleMin, _roamIdleMax})));
  }
}

// ---- Empty hands

void ZTL_MinigameEvent_AI_Renderer::OnCreate() {
  const Ref<Character>& character = Hub()->Character();
  // The flag is set once; what the character already holds is released separately, at the start
  // and again on revival.
  character->ForceNoWeapon().SetValue(true);
  character->EventRevive().Add(this, &ZTL_MinigameEvent_AI_Renderer::DropItem);
  if (character->Renderer()) character->Renderer()->BindExistingSkin();
}

void ZTL_MinigameEvent_AI_Renderer::DropItem() {
  Character_Extensions::DoReleaseItem(Hub()->Character());
}

}  // namespace Game
