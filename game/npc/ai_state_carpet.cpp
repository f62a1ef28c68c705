/*
 * Steers a flying character by a direction that OnUpdate turns a little each frame and passes to
 * the AI as an external move. A target is drawn within the bounds; part of the way there a second
 * one is drawn, the course is blended over to it, and it becomes the target in its turn. Arrival
 * or too little progress drops the old target and draws afresh. Beside this, a chain of tweens
 * begun in OnStart varies the speed until OnStop ends it.
 */
#include "game/npc/ai_state_carpet.h"

#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "game/character/character.h"
#include "game/character/checkpoint/tower_manager.h"
#include "game/npc/ai.h"

namespace Game {

namespace {

constexpr char kSpeedSource[] = "carpet_boost";
constexpr float kReachThreshold = 0.5f;
constexpr float kStuckCheckInterval = 2, kStuckMinApproach = 0.75f;
constexpr float kTurnSpeed = 180;            // degrees a second
constexpr float kPickNextAtProgress = 0.5f;  // of the way
constexpr Vec3 kRoomWithoutTower{5, 3, 5};   // metres to each side
constexpr float kAboveGround = 3;
constexpr float kTimeToTurn = 0.8f;  // seconds

// The tower's bounds reach below its lowest floor. Without a tower there is no limit.
float LowestFlight() {
  const auto& floors = Tower_Manager::CHECKPOINTS();
  // Minus infinity leaves a drawn height unchanged in std::max and keeps the ground check in
  // OnUpdate from ever being true.
  return floors.empty() || !floors.front() ? -std::numeric_limits<float>::infinity()
                                           : floors.front()->Place().Position().y + kAboveGround;
}

// Turns from one direction towards another, instead of mixing the two in a straight line.
Vec3 Bend(const Vec3& from, const Vec3& to, float share) {
  // The rotation is scaled, not the vectors: share 0 keeps from, 1 gives to, and 0.5 between two
  // directions at right angles gives 45 degrees.
  return Normalized(Slerp(Quat(1, 0, 0, 0), FromToRotation(from, to), share) * from);
}

}  // namespace

void AI_State_Carpet::OnStart() {
  const Ref<Character>& self = _AI->Character();
  _currentMoveDir = self->GetTransform().Forward();
  _requestNewTarget = true;
  // Read before the first boost, because SetBoost works out its addition from this value.
  _originalMoveSpeedMultiplier = self->Controller()->MoveSpeedMultiplier();
  ScheduleNextBoost();
}

void AI_State_Carpet::OnStop() {
  _AI->ClearExternalMove();
  // Stopped before the addition is set to 0 below, or a running tween would write it again.
  _boost.Stop();
  const Ref<Character>& self = _AI->Character();
  CharacterKCInputAI standStill;
  self->Controller()->SetInputs(standStill);
  self->Controller()->SetMoveSpeedAddition(kSpeedSource, 0);
}

// ---- Its way

Vec3 AI_State_Carpet::PickRandomPointInBounds(const Vec3& place) {
  Bounds room = Tower_Manager::Bounds();
  if (room.extents == Vec3(0)) room = {place, kRoomWithoutTower};
  auto offset = [](float extent) { return Random::Global().Range(-extent, extent); };
  const float x = offset(room.extents.x), y = offset(room.extents.y), z = offset(room.extents.z);
  const Vec3 point = room.center + Vec3(x, y, z);
  return {point.x, std::max(point.y, LowestFlight()), point.z};
}

void AI_State_Carpet::PickNewTarget(const Vec3& place) {
  TakeTarget(PickRandomPointInBounds(place), place);
  _requestNewTarget = false;
}

void AI_State_Carpet::TakeTarget(const Vec3& target, const Vec3& place) {
  _targetPosition = target;
  _initialDistanceToTarget = _lastDistance = glm::distance(place, target);
  _stuckTimer = 0;
  _plannedNextTarget = false;
}

// Whether it only circles its target.
bool AI_State_Carpet::IsStuck(float distance) {
  _stuckTimer += Clock::Delta();
  if (_stuckTimer < kStuckCheckInterval) return false;
  _stuckTimer = 0;
  // The exchange stores the new distance and returns the old one, so this is the approach since
  // the last check. From 10 to 9.5 metres is 0.5, less than 0.75, and counts as stuck; so does
  // moving away.
  return std::exchange(_lastDistance, distance) - distance < kStuckMinApproach;
}

void AI_State_Carpet::OnUpdate() {
  if (!_AI->IsModeCarpet()) return _AI->ClearExternalMove();
  const Vec3 place = _AI->Character()->GetTransform().Position();
  if (_requestNewTarget) PickNewTarget(place);

  const float distance = glm::distance(_targetPosition, place);
  const bool hasArrived = distance <= kReachThreshold;
  // Once a next target is planned, the course bends away from the old one and the distance may
  // grow, so progress isn't checked until TakeTarget restarts the timer.
  if (hasArrived || (!_plannedNextTarget && IsStuck(distance))) {
    _AI->ClearExternalMove();
    PickNewTarget(place);
    // Raised for an arrival only, not for a target given up, and after the new target is in place.
    if (hasArrived) OnComplete.Raise();
    return;
  }
  // For a target that was 20 metres away at first, planning begins at 10.
  if (!_plannedNextTarget && distance <= _initialDistanceToTarget * (1 - kPickNextAtProgress))
    PlanNextTarget(distance);
  const Vec3 wanted =
      _plannedNextTarget ? BendToNextTarget(place) : Normalized(_targetPosition - place);
  const float turn = Angle(_currentMoveDir, wanted);
  // The share is this frame's allowed turn over the whole turn: 0.02 seconds allow 3.6 degrees, a
  // tenth of a 36 degree turn. The lower limit prevents a division by zero when both directions
  // agree.
  _currentMoveDir =
      Bend(_currentMoveDir, wanted, Clamp01(kTurnSpeed * Clock::Delta() / std::max(turn, 0.01f)));
  // In a rush it needs room to turn before it hits the ground.
  const float soon = place.y + _AI->Character()->Motor()->BaseVelocity().y * kTimeToTurn;
  if (soon < LowestFlight()) _currentMoveDir.y = std::max(_currentMoveDir.y, 0.5f);
  _AI->SetExternalMove(_currentMoveDir);
}

void AI_State_Carpet::PlanNextTarget(float distance) {
  _nextTargetPosition = PickRandomPointInBounds(_AI->Character()->GetTransform().Position());
  _plannedNextTarget = true;
  _blendTimer = 0;
  // From 10 metres the blend takes 1.5 seconds; below 4 metres it stays at 0.6.
  _blendDuration = std::clamp(distance * 0.15f, 0.6f, 2.5f);
}

Vec3 AI_State_Carpet::BendToNextTarget(const Vec3& place) {
  _blendTimer += Clock::Delta();
  const float share = Clamp01(_blendTimer / _blendDuration);
  const Vec3 wanted =
      Bend(Normalized(_targetPosition - place), Normalized(_nextTargetPosition - place), share);
  // Only a finished blend makes the next target the current one; the half-way mark is then
  // measured from here.
  if (share >= 1) TakeTarget(_nextTargetPosition, place);
  return wanted;
}

// ---- Its rushes: slowly faster, quickly back, a rest

void AI_State_Carpet::ScheduleNextBoost() {
  Random& random = Random::Global();
  const float peak = random.Range(1.0f, 3.0f), rise = random.Range(5.0f, 8.0f),
              rest = random.Range(0.5f, 2.0f);
  auto set = [this](float factor) { SetBoost(factor); };
  // These callbacks run after the method has returned, so its local values are captured by copy.
  auto wait = [this, rest] {
    _boost = TweenHandle::Delay(_AI.Get(), rest, [this] { ScheduleNextBoost(); });
  };
  // Each stage replaces _boost with its successor, so OnStop can end whichever one is running.
  _boost = TweenHandle::Value(_AI.Get(), 1.0f, peak, rise, set).OnComplete([this, peak, set, wait] {
    _boost = TweenHandle::Value(_AI.Get(), peak, 1, 1, set).OnComplete(wait);
  });
}

void AI_State_Carpet::SetBoost(float factor) {
  // The addition comes on top of the original multiplier: with 2 and a factor of 2.5 it is 3, and
  // a factor of 1 makes it 0.
  _AI->Character()->Controller()->SetMoveSpeedAddition(kSpeedSource,
                                                       _originalMoveSpeedMultiplier * (factor - 1));
}

}  // namespace Game
