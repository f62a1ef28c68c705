/*
 * Runs a small enemy through repeated lives. Init sets up a life and starts the state machine in
 * Idle, from where it goes on to roam or chase the player. Countdowns, boss phases, the end of the
 * event and contact with the player all lead to RequestExplode, whose fuse ends in Detonate. A hit
 * by the player instead kills the character, and OnCharacterDead pays the reward. Both endings go
 * through ReleaseToPool, and OnDisable removes the handlers that Init and OnEnable added, so the
 * object can be used again.
 */
#include "game/speed_course/timed_event/mini_boss.h"

#include <array>

#include "base/ui/extensions/extensions_vector.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "engine/physics/physics.h"
#include "game/character/attack/character_attack.h"
#include "game/character/attack/character_other_detector.h"
#include "game/character/camera/camera_shaker.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/npc/ai.h"
#include "game/speed_course/cup_reward.h"
#include "game/speed_course/effect_copy.h"
#include "game/speed_course/racers/zoomtile_ai.h"
#include "game/speed_course/timed_event/bot_stand.h"
#include "game/speed_course/timed_event/event_config.h"
#include "game/speed_course/timed_event/event_zone.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_spawner.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_MinigameEvent_MiniBoss, "Game.ZTL_MinigameEvent_MiniBoss", Component);
REGISTER_TYPE(ZTL_MinigameEvent_MiniBoss_TriggerForwarder,
              "Game.ZTL_MinigameEvent_MiniBoss_TriggerForwarder", Component);

using Parlex::StaticBus;
using Parlex::Audio::AudioManager;

namespace {

// Times in seconds, distances in metres.
constexpr float kLongestDelay = 1.5f;  // until each explodes when all have to
constexpr float kRoamTimeout = 10, kRoamReach = 1.5f;
constexpr Vec2 kRoamRest{0.5f, 2};
constexpr float kChaseRepeat = 0.3f, kNoPlayerRetry = 0.5f;

// Counts down; returns true in the frame in which the time is up.
bool IsUp(float& remaining) {
  // A negative value means the countdown is off, and running out sets -1, so true is returned once
  // per start. A start value of 0 still counts as running and is up on the next call.
  if (remaining < 0) return false;
  remaining -= Clock::Delta();
  if (remaining > 0) return false;
  remaining = -1;
  return true;
}

}  // namespace

void ZTL_MinigameEvent_MiniBoss::Describe(Fields& fields) {
  fields("_character", _character);
  fields("_exploreWarning", _exploreWarning);
  fields("_rootMiniBoss", _rootMiniBoss);
  fields("_effectExplosion", _effectExplosion);
  fields("_audioExplosion", _audioExplosion);
  fields("_audioWarning", _audioWarning);
  fields("_blinkInterval", _blinkInterval);
  fields("_explosionRadius", _explosionRadius);
  fields("_offsetExploreZone", _offsetExploreZone);
  fields("_outlineWidthDefault", _outlineWidthDefault);
  fields("_outlineWidthExploding", _outlineWidthExploding);
  fields("_ai", _ai);
}

void ZTL_MinigameEvent_MiniBoss::OnCreate() {
  // References set through the described fields win; the search in the children fills only those
  // left empty.
  if (!_character) _character = GetInChildren<Character>(true);
  if (!_ai) _ai = GetInChildren<ZTL_AI>(true);
  if (!_rootMiniBoss) _rootMiniBoss = &Owner();
  if (_character->Renderer())
    _character->Renderer()->EventSkinLoaded.Add(this, &ZTL_MinigameEvent_MiniBoss::OnSkinLoaded);
  AddStates();
}

// Without an AI this counts as ready, so the states still run and their timers pass; the steps
// that need a brain check for it themselves.
bool ZTL_MinigameEvent_MiniBoss::IsAiReady() const { return !_ai || _ai->IsInitialized(); }
Ref<AI> ZTL_MinigameEvent_MiniBoss::Brain() const { return _ai ? _ai->AI() : nullptr; }
Vec3 ZTL_MinigameEvent_MiniBoss::Place() const { return _character->GetTransform().Position(); }
Ref<Character_Skin> ZTL_MinigameEvent_MiniBoss::Skin() const {
  return _character->Renderer() ? _character->Renderer()->Skin() : nullptr;
}

// ---- A life

void ZTL_MinigameEvent_MiniBoss::OnEnable() {
  StaticBus<Event_ZTL_MinigameEvent_BossPhaseChange>::Subscribe(
      this, &ZTL_MinigameEvent_MiniBoss::OnBossPhase);
  StaticBus<Event_ZTL_MinigameEvent_End>::Subscribe(this, &ZTL_MinigameEvent_MiniBoss::OnEventEnd);
  // Ordinary damage must not end the life. OnPlayerHitCharacter lifts the protection just before
  // it kills, and Detonate lifts it at the end.
  _character->SetImmortal(true);
}

void ZTL_MinigameEvent_MiniBoss::OnDisable() {
  _started = false;
  StaticBus<Event_ZTL_MinigameEvent_BossPhaseChange>::Unsubscribe(
      this, &ZTL_MinigameEvent_MiniBoss::OnBossPhase);
  StaticBus<Event_ZTL_MinigameEvent_End>::Unsubscribe(this,
                                                      &ZTL_MinigameEvent_MiniBoss::OnEventEnd);
  // Init adds these three handlers anew for each life. If they stayed on, one hit in the next life
  // would be handled twice.
  if (_character)
    _character->EventDead().Remove(this, &ZTL_MinigameEvent_MiniBoss::OnCharacterDead);
  if (_myAttack)
    _myAttack->EventCharacterHit.Remove(this, &ZTL_MinigameEvent_MiniBoss::OnMyAttackHitCharacter);
  if (_playerAttack)
    _playerAttack->EventCharacterHit.Remove(this,
                                            &ZTL_MinigameEvent_MiniBoss::OnPlayerHitCharacter);
  _myAttack = _playerAttack = nullptr;
  LeaveStand();
}

void ZTL_MinigameEvent_MiniBoss::Init(const Shared<ZTL_MinigameEvent_Config>& config,
                                      const Vec3& position, ZTL_MiniBoss_Behavior behavior,
                                      float lifetime) {
  _config = config;
  _behavior = behavior;
  _killed = _killedByPlayer = false;
  _delayedExplodeRemaining = -1;
  // A lifetime of 0 has to become -1, because IsUp would take 0 as a countdown that ends on the
  // first update.
  _lifetimeRemaining = lifetime > 0 ? lifetime : -1;
  // The phase event tells only of later changes, so the phase already reached is read here.
  _currentPhase = ZTL_Static::Now().MinigameEventBossPhase.Value();

  _rootMiniBoss->GetTransform().SetPositionAndRotation(position, {1, 0, 0, 0});
  // An attacker left over from the previous life would credit the player with a death in this one.
  _character->Attacker = nullptr;
  _character->Revive(position, {1, 0, 0, 0});
  if (_exploreWarning) _exploreWarning->SetActive(false);
  if (_ai) _ai->SetLevelDesired(config->BotLevel);

  _character->EventDead().Add(this, &ZTL_MinigameEvent_MiniBoss::OnCharacterDead);
  if (config->NoAttackMode) {
    if (auto racer = _character->GetCached<ZTL_Character>()) racer->SetNoWeapon();
  } else {
    _myAttack = _character->Attack();
    if (_myAttack)
      _myAttack->EventCharacterHit.Add(this, &ZTL_MinigameEvent_MiniBoss::OnMyAttackHitCharacter);
    using Forwarder = ZTL_MinigameEvent_MiniBoss_TriggerForwarder;
    // The forwarder stays on the character between lives and is reused. It can therefore still
    // report touches in a later life with NoAttackMode, which is why OnChildTriggerEnter checks
    // that mode too.
    Ref<Forwarder> forwarder = _character->Get<Forwarder>();
    if (!forwarder) forwarder = _character->Owner().Add<Forwarder>();
    forwarder->Init(this);
  }
  // Hits on this enemy are learned from the player's attack, which reports whatever it strikes;
  // OnPlayerHitCharacter picks out its own character.
  _playerAttack =
      GameStatic::PlayersCharacter() ? GameStatic::PlayersCharacter()->Attack() : nullptr;
  if (_playerAttack)
    _playerAttack->EventCharacterHit.Add(this, &ZTL_MinigameEvent_MiniBoss::OnPlayerHitCharacter);

  if (Skin()) Skin()->SetHighlightEffectActive(true);
  SetExplodingOutline(false);
  // IsAlive becomes true here, after the setup, so OnUpdate does nothing with a half-prepared
  // life.
  _started = true;
  _stateMachine.ChangeState(State::Idle);
}

void ZTL_MinigameEvent_MiniBoss::OnUpdate() {
  if (!IsAlive()) return;
  // Both countdowns may end in the same frame; RequestExplode ignores a request while the fuse is
  // already burning.
  if (IsUp(_lifetimeRemaining)) RequestExplode();
  if (IsUp(_delayedExplodeRemaining)) RequestExplode();
  _stateMachine.Update();
}

void ZTL_MinigameEvent_MiniBoss::LeaveStand() {
  // The reference is emptied before the call, so the stand hears of each loss once, even though
  // both OnCharacterDead and OnDisable come through here.
  if (Ref<ZTL_MinigameEvent_BotStand> stand = std::exchange(_ownerStand, {}))
    stand->OnBotDestroyed(this);
}

void ZTL_MinigameEvent_MiniBoss::ReleaseToPool() {
  if (Skin()) Skin()->SetHighlightEffectActive(false);
  if (_pool)
    Parlex::PoolPrefabGlobal::Release(_pool, _rootMiniBoss);
  else
    Destroy(_rootMiniBoss);
}

// ---- What it does

void ZTL_MinigameEvent_MiniBoss::AddStates() {
  // Wraps an update so that it is skipped until the AI is ready. The timers are counted inside the
  // wrapped methods, so they stand still during that wait. Exploding is not wrapped and burns down
  // regardless.
  auto whenReady = [this](void (ZTL_MinigameEvent_MiniBoss::*act)()) {
    return [this, act] {
      if (IsAiReady()) (this->*act)();
    };
  };
  _stateMachine.AddState(
      State::Idle, [this] { _isArmed = false; }, whenReady(&ZTL_MinigameEvent_MiniBoss::StandBy));
  // Starts as if a rest had just run out, so the first Roam call picks a goal and sets off at
  // once.
  _stateMachine.AddState(
      State::Roam, [this] { _isResting = true, _timer = 0; },
      whenReady(&ZTL_MinigameEvent_MiniBoss::Roam));
  _stateMachine.AddState(
      State::ChasePlayer, [this] { _timer = 0; },
      whenReady(&ZTL_MinigameEvent_MiniBoss::ChasePlayer));
  _stateMachine.AddState(
      State::Exploding, [this] { BeginExploding(); }, [this] { Explode(); });
}

void ZTL_MinigameEvent_MiniBoss::StandBy() {
  // This setup runs on the first update with a ready AI, not on entering the state. The idle delay
  // is drawn here as well, so time spent waiting for the AI does not use it up.
  if (!std::exchange(_isArmed, true)) {
    _character->SetImmortal(true);
    if (_character->Attack()) _character->Attack()->SetForceKillWhenHit(false);
    StandStill();
    _timer = ExtensionsVector2::RandomWithin(_config->BotIdleAfterSpawn);
  }
  _timer -= Clock::Delta();
  if (_timer <= 0)
    _stateMachine.ChangeState(_behavior == ZTL_MiniBoss_Behavior::ChasePlayer ? State::ChasePlayer
                                                                              : State::Roam);
}

// An idle AI would still walk to its last goal, so the goal is set to where it stands.
void ZTL_MinigameEvent_MiniBoss::StandStill() {
  if (!Brain()) return;
  Brain()->Chase(Place());
  Brain()->Idle();
}

// Walks from place to place, with a rest at each.
void ZTL_MinigameEvent_MiniBoss::Roam() {
  if (!Brain()) return;
  // Arrival counts only while walking. During a rest it still stands near its last goal, and
  // counting that would end the rest at once.
  const bool isThere =
      !_isResting && glm::distance(GetTransform().Position(), _roamTarget) < kRoamReach;
  _timer -= Clock::Delta();
  // A walk ends within 1.5 m of the goal or after 10 s, so a goal it cannot reach does not hold it
  // forever. A rest ends by its timer alone.
  if (_timer > 0 && !isThere) return;
  _isResting = !_isResting;
  if (_isResting) {
    StandStill();
    _timer = ExtensionsVector2::RandomWithin(kRoamRest);
  } else {
    _roamTarget = ZTL_MinigameEvent_Zone::RandomPlace(Place());
    Brain()->Chase(_roamTarget);
    _timer = kRoamTimeout;
  }
}

void ZTL_MinigameEvent_MiniBoss::ChasePlayer() {
  _timer -= Clock::Delta();
  if (_timer > 0) return;
  Ref<Character> player = GameStatic::PlayersCharacter();
  // The goal is a copy of the player's position at this moment, so it is renewed every 0.3 s to
  // follow a moving player. With no player, the next look comes after 0.5 s.
  _timer = player ? kChaseRepeat : kNoPlayerRetry;
  if (player && Brain()) Brain()->Chase(player->GetTransform().Position());
}

// ---- Exploding

void ZTL_MinigameEvent_MiniBoss::RequestExplode() {
  // Entering Exploding again would reset the fuse in BeginExploding, so further touches or
  // countdowns must not get through.
  if (!_killed && _stateMachine.CurrentState() != State::Exploding)
    _stateMachine.ChangeState(State::Exploding);
}

void ZTL_MinigameEvent_MiniBoss::ArmDelayedExplode() {
  // Phase changes and the end of the event reach all mini-bosses at once; the random delay of up
  // to 1.5 s spreads their explosions out. A second call while one is counting replaces it with a
  // new draw.
  if (!_killed && _stateMachine.CurrentState() != State::Exploding)
    _delayedExplodeRemaining = Random::Global().Range(0.0f, kLongestDelay);
}

void ZTL_MinigameEvent_MiniBoss::SetExplodingOutline(bool on) {
  // The flag is stored even when there is no skin yet, and OnSkinLoaded applies the matching width
  // later.
  _isOutlineWide = on;
  if (Skin()) Skin()->SetHighlightWidth(on ? _outlineWidthExploding : _outlineWidthDefault);
}

// Its first figure comes after its first life has begun.
void ZTL_MinigameEvent_MiniBoss::OnSkinLoaded(Ref<Character_Skin> skin) {
  skin->SetHighlightEffectActive(_started);
  SetExplodingOutline(_isOutlineWide);
}

void ZTL_MinigameEvent_MiniBoss::BeginExploding() {
  _timer = _config->BotExplosionDelay;
  // With the blink timer at 0 and the outline marked narrow, the first Explode call switches to
  // wide, shows the warning and plays its sound.
  _blinkTimer = 0;
  _isOutlineWide = false;
  if (_exploreWarning) {
    _exploreWarning->GetTransform().SetLocalPosition(kUp * _offsetExploreZone);
    // The scale is a diameter: a radius of 3 gives 6.
    _exploreWarning->GetTransform().SetLocalScale(Vec3(2 * _explosionRadius));
  }
  StandStill();
}

void ZTL_MinigameEvent_MiniBoss::Explode() {
  // Tested before counting down, so the blast comes on the update after the fuse has run out.
  if (_timer <= 0) return Detonate();
  _blinkTimer -= Clock::Delta();
  if (_blinkTimer <= 0) {
    SetExplodingOutline(!_isOutlineWide);
    if (_exploreWarning) _exploreWarning->SetActive(_isOutlineWide);
    if (_isOutlineWide) AudioManager::Play(_audioWarning, Place());
    // The last blink is cut to the time left: with 0.1 s on the fuse, an interval of 0.15 s
    // becomes 0.1 s.
    _blinkTimer = std::min(_blinkInterval, _timer);
  }
  _timer -= Clock::Delta();
}

void ZTL_MinigameEvent_MiniBoss::Detonate() {
  std::array<Ref<Collider>, 64> buffer;
  Ref<ZTL_MinigameEvent_Zone> zone = ZTL_MinigameEvent_Zone::Instance();
  const Vec3 middle = Place() + kUp * _offsetExploreZone;
  for (const Ref<Collider>& near : Physics::OverlapSphere(middle, _explosionRadius, buffer)) {
    Ref<Character> victim = near ? near->Get<Character>() : nullptr;
    // Victims must stand inside the event zone. Without a zone nobody is killed, but the effect
    // still plays and the enemy still leaves.
    if (!victim || victim == _character || !zone ||
        !zone->IsInsideBounds(victim->GetTransform().Position()) || victim->IsImmortal() ||
        !victim->IsKillable())
      continue;
    victim->Kill(Killer_Type::Boss);
    ZTL_Spawner::Respawn(victim);
    if (victim->IsPlayer()) CameraShaker::Shake(0.6f, 4, 0.3f);
  }
  SpawnExplosionEffect();
  // Ends the life without setting _killed or raising a death, so no cups are paid. The stand is
  // told through OnDisable.
  _started = false;
  _character->SetImmortal(false);
  _character->EscapseFromRagdoll();  // a figure that lies apart would stay
  ReleaseToPool();
}

void ZTL_MinigameEvent_MiniBoss::SpawnExplosionEffect() {
  PlayEffect(_effectExplosion, Place(), 3, _ai ? _ai->AISize() : 1);
  AudioManager::Play(_audioExplosion, Place());
}

// ---- Reactions

void ZTL_MinigameEvent_MiniBoss::OnBossPhase(const Event_ZTL_MinigameEvent_BossPhaseChange* event) {
  _currentPhase = event->phase;
  if (event->phase == kLastBossPhase) ArmDelayedExplode();
}

void ZTL_MinigameEvent_MiniBoss::OnMyAttackHitCharacter(Ref<Character> hit) {
  // In phase 0 a hit on the player has no such effect; the same holds for touches in
  // OnChildTriggerEnter.
  if (hit && hit != _character && hit->IsPlayer() && _currentPhase > 0) RequestExplode();
}

void ZTL_MinigameEvent_MiniBoss::OnChildTriggerEnter(const Ref<Collider>& other) {
  if (!IsAlive() || _config->NoAttackMode || _currentPhase <= 0 || !other) return;
  // The collider touched may sit on a child of the player, so the character is searched for
  // upwards.
  Ref<Character> touched = other->GetInParents<Character>(true);
  if (touched && touched != _character && touched->IsPlayer()) RequestExplode();
}

// Ignores the trigger that only measures its weapon's reach.
void ZTL_MinigameEvent_MiniBoss_TriggerForwarder::OnTriggerEnter(const Contact& contact) {
  if (_owner && !contact.own->Get<Character_OtherDetector>())
    _owner->OnChildTriggerEnter(contact.other);
}

void ZTL_MinigameEvent_MiniBoss::OnPlayerHitCharacter(Ref<Character> hit) {
  if (hit != _character || _killed) return;
  // Must be set before Kill, since OnCharacterDead reads it to decide on the reward. A hit during
  // the fuse still counts, because only _killed is checked.
  _killedByPlayer = true;
  _character->EscapseFromRagdoll();
  _character->SetImmortal(false);
  _character->Kill(Killer_Type::Other);
}

void ZTL_MinigameEvent_MiniBoss::OnCharacterDead() {
  // Marks the death and drops any repeat, so cups and the kill count are granted once per life.
  if (std::exchange(_killed, true)) return;
  if (_killedByPlayer || (_character->Attacker && _character->Attacker->IsPlayer())) {
    CameraShaker::Shake(0.3f, 3, 0.15f);
    Haptics::Play(HapticKind::Light);
    const double cups = _config->RewardFor(ZTL_Static::Now().MinigameEventBaseTrophy.Value());
    CupReward::GrantInEvent(cups);
    Parlex::DataValue<int>& kills = ZTL_Static::Now().MinigameEventBotKillCount;
    // Listeners to this value react to the change; the player's combat component uses it to
    // upgrade the weapon.
    kills.SetValue(kills.Value() + 1);
  }
  SpawnExplosionEffect();
  LeaveStand();
  ReleaseToPool();
}

}  // namespace Game
