/*
 * Steers both the racers and the bosses of a course with one component. OnStart notes the spawn
 * place and starts Initialize, which waits for the state machine and then sets up one kind or the
 * other. A racer gets a random level, and a new one at each revival. A boss lives by the events of
 * its zone: they keep the list of enemies, choose or drop the target and switch between patrol and
 * chase. Target, harmlessness and attack meet in SetEnemy, so changes to any of them go through
 * it.
 */
#include "game/speed_course/racers/zoomtile_ai.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/attack/character_attack.h"
#include "game/character/attack/character_other_detector.h"
#include "game/character/character.h"
#include "game/character/checkpoint/free_place.h"
#include "game/character/player/game_static.h"
#include "game/npc/ai.h"
#include "game/npc/ai_attack.h"
#include "game/npc/ai_follow_waypoint.h"
#include "game/npc/battle/ai_battle.h"
#include "game/shell/device/device_policy.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/racers/boss_states.h"
#include "game/speed_course/racers/boss_zone.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_AI, "Game.ZTL_AI", MonoCached);
REGISTER_TYPE(ZTL_AI_Manager, "Game.ZTL_AI_Manager", Component);

namespace {

constexpr int kFarthestFromPlayer = 3;                     // checkpoints
constexpr float kNearestReturn = 9, kFurthestReturn = 13;  // metres from the player
constexpr float kLowestLevel = 25, kLevelsEnd = 150;       // in the first world

}  // namespace

void ZTL_AI::Describe(Fields& fields) {
  AI_Component::Describe(fields);
  fields("_type", _type);
  fields("_isVIP", _isVIP);
  fields("_isLevelDesired", _isLevelDesired);
  fields("_levelDesired", _levelDesired);
  fields("_attackRangeMultiplier", _attackRangeMultiplier);
  fields("_size", _size);
}

void ZTL_AI::OnStart() {
  const Transform& place = AI()->Character()->GetTransform();
  // Read before the first wait, while the character still stands where it was placed; bosses are
  // sent back here.
  _spawnPosition = place.Position();
  _spawnRotation = place.Rotation();
  Initialize();
}

Task<> ZTL_AI::Initialize() {
  auto isReady = [this] { return AI()->StateMachine() != nullptr; };
  // Everything below runs some time after OnStart has returned. InitStateMachine dereferences the
  // state machine, so it can't run earlier.
  co_await WaitUntil(isReady);
  const Ref<Game::Character>& character = AI()->Character();
  _racer = character->GetCached<ZTL_Character>();
  if (character->OtherDetector() && character->GetTransform().ChildCount() > 0)
    character->OtherDetector()->GetTransform().SetParent(&character->GetTransform().Child(0),
                                                         false);
  AI()->UsePathfinding = true;
  if (_type == ZTL_AI_Type::Boss)
    InitializeBoss();
  else
    InitializeRacer();
  character->Controller()->SetScale(_size);
  // Set last, so that a zone event during the setup can't switch to a state that hasn't been added
  // yet.
  _isInitialized = true;
}

void ZTL_AI::SwitchState(AI_State state) {
  if (_isInitialized) AI()->SetState(state);
}

// ---- Racers

void ZTL_AI::InitializeRacer() {
  AI()->SetType(AI_Type::Zoomtile_Npc);
  AI()->SetTeleportIfFartherThanOverride(kFarthestFromPlayer);
  AI()->UseVelocityReached = true;
  AI()->SteersFalls = true;
  if (AI()->Battle()) Destroy(Ref<Component>(AI()->Battle()));
  _racer->SetNoWeapon();
  _racer->Level().SetValue(RollNpcLevel());
  if (const Ref<AI_Follow_Waypoint>& follower = AI()->FollowWaypoint())
    follower->UsePassThrough = follower->UseSpeedExpandedReach =
        follower->UseWaypointCrossingAdvance = true;
  AI()->Character()->EventRevive().Add(this, &ZTL_AI::Npc_EventRevive);
  // Racers from the manager are all made at one point; the revival gives them a place of their
  // own.
  if (FindsOwnPlace) AI()->Revive();
}

// Scales the bounds 25 and 150 to the world. A scale of 0.5 gives 12 (12.5 rounds to the even
// number) and 75. A scale of 0 gives 1 and 2: the two max calls keep levels positive and the upper
// bound above the lower one.
int ZTL_AI::RollNpcLevel() {
  float scale = Factory_Zoomtile::GetNpcLevelScaleForWorld(ZTL_Static::Now().WorldID.Value());
  auto scaled = [scale](float level) { return static_cast<int>(RoundToEven(level * scale)); };
  int lowest = std::max(1, scaled(kLowestLevel));
  return Random::Global().Range(lowest, std::max(lowest + 1, scaled(kLevelsEnd)));
}

void ZTL_AI::Npc_EventRevive() { _racer->Level().SetValue(RollNpcLevel()); }

// ---- Bosses

void ZTL_AI::InitializeBoss() {
  const Ref<Game::Character>& character = AI()->Character();
  _racer->SetType(ZTL_Character_Type::Boss);
  AI()->SetType(AI_Type::Boss);
  // Where immortality prevents a boss's death, the handler moves it away from the spot that would
  // have killed it.
  character->EventPreventKilledBecauseImmortal.Add(this,
                                                   &ZTL_AI::Boss_EventPreventKilledBecauseImmortal);
  // Must come before SetHarmless: that calls SetEnemy, which passes a target to the attack only if
  // this flag is set.
  if (AI()->Attack()) AI()->Attack()->SetAttackOnlyWhenDetected(true);
  if (character->Attack()) character->Attack()->SetAttackRangeMultiplier(_attackRangeMultiplier);
  // The wish is read just here, so SetLevelDesired has no effect on the level afterwards.
  // Levelling up is blocked to keep the boss at that level.
  if (_isLevelDesired) {
    _racer->Level().SetValue(_levelDesired);
    _racer->SetPreventLevelUp(true);
  }
  SetHarmless(_isVIP);  // until it has warned the player
  InitStateMachine();
}

void ZTL_AI::InitStateMachine() {
  Parlex::StateMachine<AI_State>& states = *AI()->StateMachine();
  states.AddState(AI_State::ZTL_Boss_State_Patrol, std::make_shared<ZTL_Boss_State_Patrol>(this));
  // Both kinds of chase are stored under the same key, so the zone handlers can switch to it
  // without asking which boss this is.
  if (_isVIP)
    states.AddState(AI_State::ZTL_Boss_State_Chasing,
                    std::make_shared<ZTL_Boss_VIP_State_Chasing>(this));
  else
    states.AddState(AI_State::ZTL_Boss_State_Chasing,
                    std::make_shared<ZTL_Boss_Normal_State_Chasing>(this));
  // Calls the machine directly, as SwitchState would ignore the request: _isInitialized is still
  // false.
  states.ChangeState(AI_State::ZTL_Boss_State_Patrol);
}

void ZTL_AI::SetLevelDesired(int level) {
  _levelDesired = level;
  _isLevelDesired = true;
}

void ZTL_AI::Boss_EventPreventKilledBecauseImmortal() {
  const Ref<Game::Character>& character = AI()->Character();
  const bool isPursuer = ZTL_AI_Boss_Zone::IsBoxEventActor(character);
  // The rotation is that of the spawn place in both cases; only the position depends on the
  // pursuit.
  character->Teleport(isPursuer ? PlaceNearPlayer() : _spawnPosition, _spawnRotation);
}

// Where a pursuer comes back. At its old place it would fall into the same gap again.
Vec3 ZTL_AI::PlaceNearPlayer() const {
  const Ref<Game::Character> player = GameStatic::PlayersCharacter();
  if (!player) return _spawnPosition;
  // Looks for a free place 9 to 13 metres from the player; if there is none, the spawn place has
  // to do.
  return FreePlace::FindAround(player->GetTransform().Position(), kNearestReturn, kFurthestReturn)
      .value_or(_spawnPosition);
}

// Takes null to drop the target. A harmless boss still focuses on its enemy, but its attack gets
// no target.
void ZTL_AI::SetEnemy(const Ref<ZTL_Character>& enemy) {
  _enemy = enemy;
  AI()->Character()->CharacterFocus = enemy ? enemy->Character() : nullptr;
  if (const Ref<AI_Attack>& attack = AI()->Attack(); attack && attack->AttackOnlyWhenDetected())
    attack->SetTarget(enemy && !_isHarmless ? &enemy->GetTransform() : nullptr);
}

// Compares with the player last warned, so the answer stays false after MarkPlayerWarned until
// ResetPlayerWarning forgets that player.
bool ZTL_AI::ShouldWarnPlayer(const Ref<ZTL_Character>& racer) const {
  return _isVIP && racer && racer->IsPlayer() && _warnedPlayer != racer;
}
void ZTL_AI::MarkPlayerWarned(const Ref<ZTL_Character>& racer) {
  if (_isVIP && racer && racer->IsPlayer()) _warnedPlayer = racer;
}

void ZTL_AI::SetHarmless(bool on) {
  _isHarmless = on;
  _racer->SetHarmless(on);
  // Sets the same enemy again, since the attack's target depends on _isHarmless and must now be
  // given or withdrawn.
  SetEnemy(_enemy);
}

void ZTL_AI::SetBossZone(const Ref<ZTL_AI_Boss_Zone>& zone) {
  // Null keeps the present zone. The same zone again must not pass either, or its handlers would
  // be added a second time.
  if (!zone || zone == _bossZone) return;
  if (_bossZone) {
    _bossZone->EventCharacterEnter.Remove(this, &ZTL_AI::BossZone_EventCharacterEnter);
    _bossZone->EventCharacterExit.Remove(this, &ZTL_AI::BossZone_EventCharaterExit);
  }
  _bossZone = zone;
  zone->EventCharacterEnter.Add(this, &ZTL_AI::BossZone_EventCharacterEnter);
  zone->EventCharacterExit.Add(this, &ZTL_AI::BossZone_EventCharaterExit);
}

void ZTL_AI::BossZone_EventCharacterEnter(Ref<ZTL_Character> racer) {
  // A missing racer counts as the boss itself, here and on exit.
  if (!racer || racer->Character() == AI()->Character()) {
    _isInsideZone = true;
    return;
  }
  // One entry per racer, even if the zone reports it twice.
  if (std::ranges::find(_enemies, racer) == _enemies.end()) _enemies.push_back(racer);
  // A VIP boss merely notes who came and picks no target here. Another boss turns to the latest
  // arrival, even if it already has an enemy.
  if (_isVIP) return;
  SetEnemy(racer);
  if (AI()->State() != AI_State::ZTL_Boss_State_Chasing)
    SwitchState(AI_State::ZTL_Boss_State_Chasing);
}

void ZTL_AI::BossZone_EventCharaterExit(Ref<ZTL_Character> racer) {
  if (!racer || racer->Character() == AI()->Character()) {
    _isInsideZone = false;
    // The list of enemies and the target are left as they are; only the boss's own position in the
    // zone has changed.
    SwitchState(AI_State::ZTL_Boss_State_Patrol);
    return;
  }
  // Leaving ends the visit, so the next one brings a new warning.
  if (_isVIP && racer->IsPlayer()) ResetPlayerWarning();
  std::erase(_enemies, racer);
  // Others may still be in _enemies, but no successor is chosen here.
  if (racer == _enemy) SetEnemy(nullptr);
}

// ---- All racers of a course

void ZTL_AI_Manager::Describe(Fields& fields) {
  fields("_prefab", _prefab);
  fields("_count", _count);
}

// All are made at one place, where the player begins, too.
void ZTL_AI_Manager::OnStart() {
  // The flag is put on each racer straight after its creation, because InitializeRacer reads it
  // just once. A scaled count of 0 makes none.
  for (int i = DevicePolicy::ScaleAICount(_count); i > 0; --i)
    ExtensionsGameObject::Create(_prefab)->FindsOwnPlace = true;
}

}  // namespace Game
