/*
 * Drives the boss through the event: parked at its starting place first, then walking its
 * waypoints and dropping mini-bosses once the last phase begins. SetPhase is the way into that
 * phase, whether the value comes from the shared state at event start or from a later bus event.
 * It launches GetUp, which gives a warning, starts the waves as a task of their own and then goes
 * on as the walk. The two tasks therefore have to be stopped together, which StopWalking does.
 */
#include "game/speed_course/timed_event/event_boss.h"

#include "base/ui/extensions/extensions_vector.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/parts/character_animator.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/npc/ai.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/localize_key.h"
#include "game/presentation/ui/ui_notification_warning.h"
#include "game/speed_course/effect_copy.h"
#include "game/speed_course/racers/zoomtile_ai.h"
#include "game/speed_course/timed_event/event_config.h"
#include "game/speed_course/timed_event/mini_boss.h"
#include "game/speed_course/zoomtile_spawner.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_MinigameEvent_Boss, "Game.ZTL_MinigameEvent_Boss", Component);

constexpr float kWaypointReach = 1.5f;
constexpr float kWarningSeconds = 2.5f;  // before it leaves its chair

void ZTL_MinigameEvent_Boss::Describe(Fields& fields) {
  fields("_instantKillHitbox", _instantKillHitbox);
  fields("_chairObj", _chairObj);
  fields("_waypoints", _waypoints);
  fields("_miniBossPool", _miniBossPool);
  fields("_effectSpawnBoss", _effectSpawnBoss);
  fields("_ztlAI", _ztlAI);
  fields("_character", _character);
  fields("_animator", _animator);
  fields("_animatorControllerIdle", _animatorControllerIdle);
  fields("_animatorControllerNormal", _animatorControllerNormal);
}

void ZTL_MinigameEvent_Boss::OnCreate() {
  // Taken before anything moves the boss, since PutBack returns it to this pose.
  _spawnPosition = GetTransform().Position();
  _spawnRotation = GetTransform().Rotation();
  if (!_ztlAI) _ztlAI = GetInChildren<ZTL_AI>(true);
  if (!_character) _character = GetInChildren<Character>(true);
  if (_instantKillHitbox) _instantKillHitbox->SetEnabled(false);
  // A skin can finish loading after the highlight was set, so each one gets the current state when
  // it arrives.
  if (_character && _character->Renderer())
    _character->Renderer()->EventSkinLoaded.Add(this, &ZTL_MinigameEvent_Boss::OnSkinLoaded);
}

void ZTL_MinigameEvent_Boss::OnStart() {
  Parlex::StaticBus<Event_ZTL_MinigameEvent_BossPhaseChange>::Subscribe(
      this, &ZTL_MinigameEvent_Boss::OnBossPhaseChange);
  SitDown();
  ZTL_MinigameEvent_Part::OnStart();
}

// Waits until its AI is ready, which would otherwise send it somewhere at once.
Task<> ZTL_MinigameEvent_Boss::SitDown() {
  auto isAwake = [this] { return _ztlAI && _ztlAI->IsInitialized(); };
  co_await WaitUntil(isAwake);
  Brain()->HuntsUnseen = true;
  // The AI is halted and its move cleared before the boss is put back, or it could walk away from
  // its place again.
  Brain()->SwitchState(AI_State::Stop);
  Brain()->ClearMove();
  PutBack();
}

// Stops it first, or it would slide on in the physics steps that follow.
void ZTL_MinigameEvent_Boss::PutBack() {
  if (_character->Controller()) _character->Controller()->StandStill();
  _character->Teleport(_spawnPosition, _spawnRotation);
}

// The character's position counts where there is one; this object's own is the fallback.
Vec3 ZTL_MinigameEvent_Boss::Place() const {
  return (_character ? _character->GetTransform() : GetTransform()).Position();
}
Ref<AI> ZTL_MinigameEvent_Boss::Brain() const { return _ztlAI ? _ztlAI->AI() : nullptr; }

// ---- The event

void ZTL_MinigameEvent_Boss::OnEventStart(const Shared<ZTL_MinigameEvent_Config>& config) {
  _config = config;
  // In NoAttackMode the hitbox stays off, so touching the boss doesn't kill.
  if (_instantKillHitbox) _instantKillHitbox->SetEnabled(!config->NoAttackMode);
  SetHighlight(true);
  if (_character) {
    _character->SetImmortal(true);
    _character->IsHitImmune = true;
  }
  if (_ztlAI) _ztlAI->SetLevelDesired(config->KingBossLevel);
  // The event may already have moved on to a later phase, so the current one is applied now
  // instead of waiting for the next change.
  SetPhase(ZTL_Static::Now().MinigameEventBossPhase.Value());
}

void ZTL_MinigameEvent_Boss::OnEventEnd() {
  // The walk has to end before PutBack, or its next frame would send the boss off again.
  StopWalking();
  if (_instantKillHitbox) _instantKillHitbox->SetEnabled(false);
  SetHighlight(false);
  // PutBack uses the character without a check, so it must not be reached without one.
  if (!_character) return;
  PutBack();
  _character->IsHitImmune = false;
}

void ZTL_MinigameEvent_Boss::OnBossPhaseChange(
    const Event_ZTL_MinigameEvent_BossPhaseChange* event) {
  SetPhase(event->phase);
}

// Below the last phase this only sets the idle animation. The last phase switches the animation
// and gets the boss up; as the walk has no end of its own, the running check keeps a repeated call
// from showing the warning again and starting a second walk.
void ZTL_MinigameEvent_Boss::SetPhase(int phase) {
  if (phase < kLastBossPhase) return SetAnimatorController(_animatorControllerIdle);
  SetAnimatorController(_animatorControllerNormal);
  if (!_walk.IsRunning()) _walk = GetUp();
}

// An assigned animator goes before the character's own. Without a controller or an animator
// nothing changes.
void ZTL_MinigameEvent_Boss::SetAnimatorController(const Shared<AnimationController>& controller) {
  Ref<Animator> animator = _animator;
  if (!animator && _character && _character->Animator())
    animator = _character->Animator()->Animator();
  if (controller && animator) animator->SetController(controller);
}

// The flag is stored first, so a skin that loads later picks it up in OnSkinLoaded; one already
// loaded gets it now by the same path.
void ZTL_MinigameEvent_Boss::SetHighlight(bool on) {
  _highlightActive = on;
  if (_character && _character->Renderer() && _character->Renderer()->Skin())
    OnSkinLoaded(_character->Renderer()->Skin());
}
void ZTL_MinigameEvent_Boss::OnSkinLoaded(Ref<Character_Skin> skin) {
  skin->SetHighlightEffectActive(_highlightActive);
}

void ZTL_MinigameEvent_Boss::OnTriggerEnter(const Contact& contact) {
  if (!_instantKillHitbox || contact.own != _instantKillHitbox) return;
  // Only a body counts: the sensor on its feet arrives in the same moment and would kill again.
  const Ref<Character> touched = contact.other->Get<Character>();
  if (!touched || !touched->IsPlayer() || !touched->IsKillable()) return;
  touched->Kill(Killer_Type::Other);
  ZTL_Spawner::Respawn(touched);
}

// ---- On its feet

// The warning gives players in front of the chair time to leave.
Task<> ZTL_MinigameEvent_Boss::GetUp() {
  UI_Notification_Warning::Show(Factory_Localize::Get(LocalizeKey::BoxEventRun), kWarningSeconds);
  co_await WaitSeconds(kWarningSeconds);
  if (_chairObj) _chairObj->SetActive(false);
  // Started beside the walk and not awaited: DropWaves loops without end, so the boss would never
  // take a step.
  _waves = DropWaves();
  co_await Walk();
}

// The tasks stop first, because Walk sets the external move again as it runs. Clearing that move
// afterwards removes the last direction it gave.
void ZTL_MinigameEvent_Boss::StopWalking() {
  _walk.Stop();
  _waves.Stop();
  if (Ref<AI> brain = Brain()) brain->ClearExternalMove();
}

// Compares distances on the ground, ignoring height, and skips missing waypoints; on a tie the
// earlier one wins. It also returns 0 when there are none, so the caller must check the list
// before using the index.
size_t ZTL_MinigameEvent_Boss::NearestWaypoint() const {
  size_t nearest = 0;
  float least = std::numeric_limits<float>::max();
  for (size_t i = 0; i < _waypoints.size(); ++i) {
    if (!_waypoints[i]) continue;
    const Vec3 way = _waypoints[i]->Position() - GetTransform().Position();
    const float distance = std::hypot(way.x, way.z);
    if (distance >= least) continue;
    least = distance;
    nearest = i;
  }
  return nearest;
}

Task<> ZTL_MinigameEvent_Boss::Walk() {
  auto isAwake = [this] { return !_ztlAI || (Brain() && Brain()->StateMachine()); };
  co_await WaitUntil(isAwake);
  // The nearest waypoint is looked up once; after that they are taken in list order and wrap
  // around. With four of them and a start at 2, the round goes 2, 3, 0, 1.
  for (size_t target = NearestWaypoint();;) {
    // Waiting at the top makes every continue below cost a frame; without it, an empty list would
    // keep the loop spinning and freeze the game.
    co_await WaitNextFrame();
    if (_waypoints.empty() || !Brain()) continue;
    if (!_waypoints[target]) {
      target = (target + 1) % _waypoints.size();
      continue;
    }
    // Height is dropped, so a waypoint above or below the boss still counts as reached and the
    // direction stays level.
    const Vec3 way = (_waypoints[target]->Position() - Place()) * Vec3(1, 0, 1);
    // Within reach only the target changes, which also keeps a vector of almost no length out of
    // Normalized.
    if (glm::length(way) < kWaypointReach)
      target = (target + 1) % _waypoints.size();
    else
      Brain()->SetExternalMove(Normalized(way));
  }
}

Task<> ZTL_MinigameEvent_Boss::DropWaves() {
  for (;;) {
    // The interval also comes before the first wave. With a count of 3 and a delay of 0.5, the
    // bots of a wave come at 0, 0.5 and 1 second, and the next interval begins after the last.
    co_await WaitSeconds(
        static_cast<double>(ExtensionsVector2::RandomWithin(_config->BossSpawnInterval)));
    for (int i = 0; i < _config->BossSpawnCount; ++i) {
      if (i > 0) co_await WaitSeconds(static_cast<double>(_config->BossSpawnDelay));
      SpawnMiniBoss();
    }
  }
}

void ZTL_MinigameEvent_Boss::SpawnMiniBoss() {
  auto bot = Parlex::PoolPrefabGlobal::Get<ZTL_MinigameEvent_MiniBoss>(_miniBossPool);
  if (!bot) return;
  bot->SetPool(_miniBossPool);
  // Even odds between chasing and roaming. The boss keeps no list of what it drops, unlike a
  // stand; each bot is given a lifetime instead.
  bot->Init(_config, Place(),
            Random::Global().Range(0.0f, 1.0f) >= 0.5f ? ZTL_MiniBoss_Behavior::ChasePlayer
                                                       : ZTL_MiniBoss_Behavior::Roam,
            _config->BossMiniBossLifetime);
  PlayEffect(_effectSpawnBoss, Place(), kSpawnEffectSeconds);
}

}  // namespace Game
