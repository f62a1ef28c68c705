/*
 * Moves a boss between waiting at home and chasing. Patrol walks to the middle of the zone and
 * hands over to a chase once somebody is there; both kinds of chase hand back to patrol when the
 * boss is outside its zone. The states share the enemy list and the current enemy through _AI. The
 * normal chase keeps switching to the nearest racer, while the VIP chase prefers the player and
 * holds the boss back, harmless, until its countdown has run out.
 */
#include "game/speed_course/racers/boss_states.h"

#include <limits>

#include "base/ui/extensions/extensions_list.h"
#include "engine/core/clock.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character.h"
#include "game/npc/ai.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/localize_key.h"
#include "game/presentation/ui/ui_notification_warning.h"
#include "game/speed_course/racers/boss_zone.h"
#include "game/speed_course/racers/zoomtile_ai.h"
#include "game/speed_course/zoomtile_character.h"

namespace Game {

static const Vec3 PlaceOf(const Ref<ZTL_AI>& boss) {
  return boss->AI()->Character()->GetTransform().Position();
}
static Vec3 PlaceOf(const Ref<ZTL_Character>& racer) {
  return racer->Character()->GetTransform().Position();
}
// A boss stops short of a player who can't be hurt: one behind a popup couldn't run away
// afterwards.
static bool IsToWaitFor(const Ref<ZTL_Character>& enemy, const Ref<ZTL_AI>& boss) {
  return !enemy->Character()->IsKillable() &&
         glm::distance(PlaceOf(enemy), PlaceOf(boss)) < ZTL_AI::kWaitingDistance;
}
// A boss stands still while it strikes, or it would hit players who are back at the start by then.
static bool IsStriking(const Ref<ZTL_AI>& boss) {
  const Ref<Character_Attack>& attack = boss->AI()->Character()->Attack();
  return boss->StopWhenAttacking() && attack && attack->IsAnimatingAttack();
}
static Ref<ZTL_Character> RacerOf(const Ref<ZTL_AI>& boss) {
  return boss->AI()->Character()->GetCached<ZTL_Character>();
}

// ---- Patrol

void ZTL_Boss_State_Patrol::OnStart() { _AI->AI()->InvalidatePathfindingDestination(); }

// Enemies are looked at only after the boss has come home, so somebody who enters while it's still
// walking back isn't chased yet. The distance leaves out the height: a boss 2 metres off in x and
// 1 in z is 2.24 away, which is within the threshold.
void ZTL_Boss_State_Patrol::OnUpdate() {
  if (!_AI->BossZone()) return;
  const Vec3 home = _AI->BossZone()->GetTransform().Position(), way = home - PlaceOf(_AI);
  if (std::hypot(way.x, way.z) > AT_CENTER_THRESHOLD) {
    _AI->AI()->MoveTo(home, true, false);
    return;
  }
  _AI->AI()->ClearMove();
  if (!_AI->Enemies().empty()) _AI->SwitchState(AI_State::ZTL_Boss_State_Chasing);
}

// ---- Chasing the nearest racer

void ZTL_Boss_Normal_State_Chasing::Init() { _self = RacerOf(_AI); }

// The first target is a random one and the update ends there; later updates replace it with the
// nearest. Should the draw hit the boss itself, the enemy stays empty and the next update draws
// again.
void ZTL_Boss_Normal_State_Chasing::OnUpdate() {
  if (_AI->BossZone() && !_AI->BossZone()->IsCharacterInside(_self))
    return _AI->SwitchState(AI_State::ZTL_Boss_State_Patrol);
  if (!_AI->Enemy()) {
    if (_AI->Enemies().empty()) return _AI->SwitchState(AI_State::ZTL_Boss_State_Patrol);
    Ref<ZTL_Character> any = ExtensionsList::GetRandom(_AI->Enemies());
    _AI->SetEnemy(any == _self ? nullptr : any);
    return;
  }
  if (Ref<ZTL_Character> nearest = Nearest(); nearest && nearest != _AI->Enemy())
    _AI->SetEnemy(nearest);
  const bool stands = IsToWaitFor(_AI->Enemy(), _AI) || IsStriking(_AI);
  // Moving to its own place is how the boss halts here without dropping its enemy.
  _AI->AI()->MoveTo(stands ? PlaceOf(_AI) : PlaceOf(_AI->Enemy()), false, false);
}

// Squared distances are enough to compare. Of two racers equally far away, the earlier one in the
// list wins.
Ref<ZTL_Character> ZTL_Boss_Normal_State_Chasing::Nearest() const {
  Ref<ZTL_Character> nearest;
  float least = std::numeric_limits<float>::max();
  for (const Ref<ZTL_Character>& racer : _AI->Enemies()) {
    if (!racer || racer == _self) continue;
    const float distance = SquaredLength(PlaceOf(racer) - PlaceOf(_AI));
    if (distance >= least) continue;
    least = distance;
    nearest = racer;
  }
  return nearest;
}

// ---- Chasing the player first

void ZTL_Boss_VIP_State_Chasing::Init() { _self = RacerOf(_AI); }

bool ZTL_Boss_VIP_State_Chasing::IsEligible(const Ref<ZTL_Character>& racer) const {
  return racer && racer != _self && racer->Character() && !racer->Character()->IsDead();
}

// Gives the player only while he is both among the enemies and alive, so callers needn't check
// again.
Ref<ZTL_Character> ZTL_Boss_VIP_State_Chasing::PlayerInside() const {
  const Ref<ZTL_Character> player = ZTL_Character::Players();
  const bool isInside = std::ranges::find(_AI->Enemies(), player) != _AI->Enemies().end();
  return isInside && IsEligible(player) ? player : nullptr;
}

Ref<ZTL_Character> ZTL_Boss_VIP_State_Chasing::PickTarget() const {
  if (Ref<ZTL_Character> player = PlayerInside()) return player;
  // A copy, since the filter must not remove anybody from the boss's own list.
  std::vector<Ref<ZTL_Character>> others = _AI->Enemies();
  std::erase_if(others, [this](const auto& racer) { return !IsEligible(racer); });
  return others.empty() ? nullptr : ExtensionsList::GetRandom(others);
}

void ZTL_Boss_VIP_State_Chasing::OnStart() {
  _playersStay = 0;
  if (!_AI->Enemy()) _AI->SetEnemy(PickTarget());
}

// Neither the boss's power to harm nor a running countdown may outlast the chase, whichever way it
// ends.
void ZTL_Boss_VIP_State_Chasing::OnStop() {
  _AI->SetHarmless(true);
  TakeWarningBack();
}

void ZTL_Boss_VIP_State_Chasing::TakeWarningBack() {
  // Without a warning of its own the state hides nothing, so a notification from elsewhere stays
  // up. Resetting the mark lets the player be warned again.
  if (!std::exchange(_isWarning, false)) return;
  _AI->ResetPlayerWarning();
  UI_Notification_Warning::Hide();
}

void ZTL_Boss_VIP_State_Chasing::OnUpdate() {
  // The player takes precedence over other targets, and is warned first.
  const Ref<ZTL_Character> player = PlayerInside();
  // Counts one unbroken stay: a single update without the player starts it from zero.
  _playersStay = player ? _playersStay + Clock::Delta() : 0;
  if (player && player != _AI->Enemy()) _AI->SetEnemy(player);
  const Ref<ZTL_Character> enemy = _AI->Enemy();
  // Covers a missing target as well as one that has died, so this is also the way home after a
  // kill.
  if (!IsEligible(enemy)) return TeleportBackToPatrol();
  if (_AI->BossZone() && !_AI->BossZone()->IsInsideHorizontalFast(PlaceOf(_AI)))
    return _AI->SwitchState(AI_State::ZTL_Boss_State_Patrol);
  // Behind a popup the player can't see the countdown, so it starts again later.
  if (!enemy->Character()->IsKillable())
    TakeWarningBack();
  else if (_AI->ShouldWarnPlayer(enemy) && _playersStay >= kRunsThrough)
    Warn(enemy);
  _isWarning = _isWarning && Clock::Time() < _chasePlayerAtTime;
  // The boss also waits before the banner is up, while the player still has to be warned. For a
  // player who comes in at 10 s, the warning starts at about 10.5 s and the chase at about 15.75
  // s.
  const bool waits = _isWarning || _AI->ShouldWarnPlayer(enemy);
  _AI->SetHarmless(waits);
  if (!waits && !IsToWaitFor(enemy, _AI) && !IsStriking(_AI))
    return static_cast<void>(_AI->AI()->MoveTo(PlaceOf(enemy), true, false));
  _AI->AI()->ClearMove();
  _AI->AI()->LookAt(PlaceOf(enemy));
}

void ZTL_Boss_VIP_State_Chasing::Warn(const Ref<ZTL_Character>& player) {
  _isWarning = true;
  // The banner's 0.25 s come on top, so the boss doesn't set off before the countdown of 5 s has
  // been shown in full.
  _chasePlayerAtTime = Clock::Time() + CHASE_PLAYER_DELAY + kBannerSlidesIn;
  _AI->MarkPlayerWarned(player);
  UI_Notification_Warning::ShowCountdown(Factory_Localize::Get(LocalizeKey::BossIncoming),
                                         CHASE_PLAYER_DELAY);
}

void ZTL_Boss_VIP_State_Chasing::TeleportBackToPatrol() {
  // Patrol and the next chase must not inherit the old target: OnStart picks a new one only if
  // there is none.
  _AI->SetEnemy(nullptr);
  if (_AI->BossZone()) {
    const Ref<Character>& boss = _AI->AI()->Character();
    boss->Teleport(_AI->BossZone()->GetTransform().Position(), boss->GetTransform().Rotation());
    // A path worked out before the jump starts from the wrong place.
    _AI->AI()->InvalidatePathfindingDestination();
  }
  _AI->AI()->ClearMove();
  _AI->SwitchState(AI_State::ZTL_Boss_State_Patrol);
}

}  // namespace Game
