/*
 * Picks the waypoint an NPC heads for and hands it to the AI as a goal to chase. Progress comes
 * from two sides: Tick notices when the waypoint is passed, and the AI's idle and chase events
 * report that a rest or a walk is over. Both can lead to FollowNextWaypoint, which shifts the
 * current waypoint to _prev and takes up a new one. After a revival, or when no way on is found,
 * it starts again from the nearest waypoint; when it hardly moves, it has the AI revive it.
 */
#include "game/npc/ai_follow_waypoint.h"

#include <limits>

#include "base/ui/extensions/extensions_list.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/character_static.h"
#include "game/character/checkpoint/free_place.h"
#include "game/npc/ai.h"
#include "game/npc/ai_waypoint.h"
#include "game/npc/factory_ai.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

REGISTER_TYPE(AI_Follow_Waypoint, "Game.AI_Follow_Waypoint", MonoCached);

namespace {

constexpr float kReachPerSpeed = 0.5f;
constexpr float kStuck = 1.5f;  // metres; an NPC that has moved less since the last check is stuck
constexpr float kOverhead = 3;  // metres; a waypoint this far above is out of reach
constexpr float kAbandonedHeight = 8;
constexpr float kAbyss = -2;  // the height at which a character has fallen off

}  // namespace

bool AI_Follow_Waypoint::Follows() {
  return AI() && AI()->Character() && AI()->Type() != AI_Type::PatrolCarpet &&
         AI()->Type() != AI_Type::Battle;
}

Vec3 AI_Follow_Waypoint::Place() { return AI()->Character()->GetTransform().Position(); }

void AI_Follow_Waypoint::OnStart() {
  if (!Follows()) return;
  AI()->EventIdleComplete.Add(this, &AI_Follow_Waypoint::OnIdleComplete);
  AI()->EventChaseComplete.Add(this, &AI_Follow_Waypoint::OnChaseComplete);
  AI()->Character()->EventRevive().Add(this, &AI_Follow_Waypoint::OnRevive);
  FollowNearestWaypoint();
  _lastPosition = Place();
}

// ---- Where to

void AI_Follow_Waypoint::Enter(const Ref<AI_Waypoint>& waypoint, const Ref<AI_Waypoint>& previous) {
  // The parameter may refer to _waypoint itself, as in the call from FollowNextWaypoint, so it
  // must be saved before _waypoint is overwritten.
  _prev = previous;
  _waypoint = waypoint;
  _next = nullptr;
  _wasNearWaypoint = _isAtEnd = false;
  // The next step that HasArrived tests then starts here, not at a place from before the change.
  _place = Place();
}

void AI_Follow_Waypoint::FollowNearestWaypoint() {
  Ref<AI_Waypoint_Manager> manager = AI_Waypoint_Manager::Instance();
  if (!manager) return;
  Enter(manager->GetNearestWaypoint(Place()), nullptr);
  if (_waypoint) AI()->Chase(_waypoint->GetPosition());
}

void AI_Follow_Waypoint::FollowNextWaypoint() {
  if (_waypoint && _waypoint->Next().empty()) return StepAside();
  Ref<AI_Waypoint> next = _next;
  if (_waypoint && !next) next = ExtensionsList::GetRandom(_waypoint->Next());
  // Equal means a waypoint that links to itself, or none at all. In the first case the first other
  // link is taken: at A with links A and B, a draw of A becomes B. If nothing is left, it looks
  // for the nearest waypoint.
  if (next == _waypoint) {
    next = nullptr;
    if (_waypoint)
      for (const Ref<AI_Waypoint>& other : _waypoint->Next())
        if (!next && other && other != _waypoint) next = other;
  }
  if (!next) return FollowNearestWaypoint();
  Enter(next, _waypoint);
  FollowWaypoint();
}

// Where the way ends, it makes room for those who come after it, and waits.
void AI_Follow_Waypoint::StepAside() {
  if (IsOverhead()) return FollowNearestWaypoint();
  // From here on Tick no longer tests for arrival, and the next OnChaseComplete lets it idle
  // instead of stepping aside again.
  _isAtEnd = true;
  const Vec3 end = _waypoint->GetTransform().Position();
  AI()->Chase(FreePlace::FindAround(end, 1, 5).value_or(Place()));
}

void AI_Follow_Waypoint::FollowWaypoint() {
  if (!_waypoint)
    if (Ref<AI_Waypoint_Manager> manager = AI_Waypoint_Manager::Instance())
      _waypoint = manager->GetNearestWaypoint(Place());
  if (!_waypoint) return;
  if (_prev && _prev->Type() == AI_Waypoint_Type::WaitForDistance)
    AI()->Chase(Ref<Transform>(&_waypoint->GetTransform()));
  else
    AI()->Chase(_waypoint->GetPosition());
}

void AI_Follow_Waypoint::FollowPreviousWaypoint() {
  if (!_prev) return;
  // FollowNextWaypoint will try the waypoint it turns away from again, unless OnChaseComplete
  // draws another first. With _prev emptied, a second call in a row does nothing.
  _next = _waypoint;
  _waypoint = std::exchange(_prev, nullptr);
  FollowWaypoint();
}

int AI_Follow_Waypoint::GetIndexWaypoint() const {
  const auto& all = AI_Waypoint_Manager::Waypoints();
  auto found = std::ranges::find(all, _waypoint);
  return _waypoint && found != all.end() ? static_cast<int>(found - all.begin()) : 0;
}

Ref<Game::Character> AI_Follow_Waypoint::FindNearestAttackableCharacter() {
  if (!AI() || !AI()->Character()) return {};
  Ref<Game::Character> nearest;
  float least = std::numeric_limits<float>::max();
  for (const Ref<Game::Character>& other : Character_Static::Characters()) {
    const Vec3 place = other->GetTransform().Position();
    const bool canBeHit = other->Motor() && other->Motor()->IsEnabled() && place.y > kAbyss;
    if (!canBeHit || other == AI()->Character() || glm::distance(place, Place()) >= least) continue;
    least = glm::distance(place, Place());
    nearest = other;
  }
  return least <= Factory_AI::AttackRangeOverlapse() ? nearest : nullptr;
}

// ---- On its way

void AI_Follow_Waypoint::Tick() {
  if (!Follows()) return;
  const Vec3 before = std::exchange(_place, Place());
  if (IsHeld()) {
    // Time spent held must not count as being stuck, so the check starts afresh from here.
    _stuckTimer = 0;
    _lastPosition = Place();
    return;
  }
  // With UsePassThrough, OnChaseComplete reads this, so that an arrival already handled here
  // doesn't skip a waypoint when the chase reports it, too.
  _advancedThisFrame = _waypoint && !_isAtEnd && HasArrived(before);
  if (_advancedThisFrame) return FollowNextWaypoint();
  if (_waypoint && Minigame_Static::ShouldAbandonHighWaypoint() &&
      _waypoint->GetTransform().Position().y - Place().y > kAbandonedHeight)
    return FollowNearestWaypoint();
  ReviveIfStuck();
}

// Whether it can't move, or has other things to do.
bool AI_Follow_Waypoint::IsHeld() {
  const Game::Character& character = *AI()->Character();
  return character.State() != Character_State::Alive ||
         character.Controller()->CurrentState() == CharacterKC::State::Freeze ||
         (AI()->State() != AI_State::Idle && AI()->State() != AI_State::Chase);
}

bool AI_Follow_Waypoint::HasArrived(const Vec3& before) {
  const float speed =
      UseSpeedExpandedReach ? AI()->Character()->Controller()->StableMoveSpeedMax() : 0;
  if (_waypoint->IsPassed(before, Place(), speed, kReachPerSpeed)) return true;
  // Coming within two cell sizes once is enough, height aside. The flag lasts until Enter clears
  // it, so the crossing may be noticed later and farther off.
  if (glm::length(ProjectOnPlane(Place() - _waypoint->GetTransform().Position(), kUp)) <
      2 * _waypoint->CellSize())
    _wasNearWaypoint = true;
  return UseWaypointCrossingAdvance && _wasNearWaypoint && HasPassedWaypointPlane();
}

// Whether it has passed the waypoint, as seen in the direction of the next one.
bool AI_Follow_Waypoint::HasPassedWaypointPlane() {
  Ref<AI_Waypoint> next = _next;
  if (!next && !_waypoint->Next().empty()) next = _waypoint->Next().front();
  if (!next) return false;
  const Vec3 here = _waypoint->GetTransform().Position();
  const Vec3 beyond = Place() - here, ahead = next->GetTransform().Position() - here;
  // The sign of this flat dot product tells the side: with the next waypoint 10 ahead along x, an
  // NPC at x 1, z 4 gives 10 and has passed, one at x -1 gives -10.
  return beyond.x * ahead.x + beyond.z * ahead.z > 0;
}

bool AI_Follow_Waypoint::IsOverhead() {
  return _waypoint->GetTransform().Position().y - Place().y > kOverhead;
}

void AI_Follow_Waypoint::ReviveIfStuck() {
  _stuckTimer += Clock::Delta();
  if (_stuckTimer < _stuckCheckInterval) return;
  // Only the straight distance between two checks counts, so going round in a circle for 5 seconds
  // and ending 1 metre away also means stuck.
  if (glm::distance(Place(), _lastPosition) < kStuck) AI()->Revive();
  _stuckTimer = 0;
  _lastPosition = Place();
}

// ---- Events of its AI

void AI_Follow_Waypoint::OnRevive() {
  if (!AI()->IsModeCarpet()) FollowNearestWaypoint();
}

void AI_Follow_Waypoint::OnIdleComplete() {
  if (AI()->IsModeCarpet() || !_waypoint || _isAtEnd) return;
  if (!_waypoint->IsReached(Place())) return FollowWaypoint();
  if (IsOverhead())
    FollowPreviousWaypoint();
  else
    FollowNextWaypoint();
}

void AI_Follow_Waypoint::OnChaseComplete() {
  if (AI()->IsModeCarpet() || !_waypoint) return;
  // The end of a way takes two arrivals: the first, at the waypoint, makes it step aside, and the
  // second, at the free place, lets it idle.
  if (_waypoint->Next().empty()) return _isAtEnd ? AI()->Idle() : StepAside();
  _next = ExtensionsList::GetRandom(_waypoint->Next());
  if (_next == _waypoint) _next = nullptr;
  if (UsePassThrough) {
    if (!_advancedThisFrame) FollowNextWaypoint();
  } else if (_waypoint->Type() == AI_Waypoint_Type::WaitForDistance && _next) {
    AI()->IdleWaitForDistance(&_next->GetTransform(), _waypoint->Radius());
  } else {
    AI()->Idle();
  }
}

}  // namespace Game
