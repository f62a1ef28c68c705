/*
 * Drives a worker between two states: walking to a chosen field, then wandering on it until a
 * timer runs out and another field is chosen. Each zone carries a shared count of its workers,
 * which steers the choice, so every join must be matched by one leave. Tick decides on the target
 * and hands the remaining way to PKB_Worker_Character, which does the moving.
 */
#include "game/paint/worker/worker.h"

#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/paint/paint_driver.h"
#include "game/paint/pick_weighted.h"
#include "game/paint/worker/worker_character.h"

namespace Game {

REGISTER_TYPE(PKB_Worker, "Game.PKB_Worker", MonoCached);

void PKB_Worker::Describe(Fields& fields) {
  fields("_arriveThreshold", _arriveThreshold);
  fields("_paintDurationMin", _paintDurationMin);
  fields("_paintDurationMax", _paintDurationMax);
  fields("_wanderIntervalMin", _wanderIntervalMin);
  fields("_wanderIntervalMax", _wanderIntervalMax);
}

void PKB_Worker::OnEnable() {
  _character = Get<PKB_Worker_Character>();
  PKB_Driver<PKB_Worker>::Join(this);
  PickNewField();
}
void PKB_Worker::OnDisable() {
  PKB_Driver<PKB_Worker>::Leave(this);
  LeaveZone();
  // Clearing the zone keeps the count right: PickNewField calls LeaveZone first when the worker is
  // enabled again, and would otherwise subtract this worker twice.
  _targetZone = nullptr;
}

// ---- Choosing a field

void PKB_Worker::LeaveZone() {
  if (_targetZone) --_targetZone->workers;
}

void PKB_Worker::PickNewField() {
  // Leaves before comparing, so the worker does not count itself in the crowd.
  LeaveZone();
  std::vector<Zone> candidates = PKB_Field_PatrolZones::Zones();
  // Forces a change of field where there is a choice; a sole zone stays in the list and is taken
  // again.
  if (candidates.size() > 1) std::erase(candidates, _targetZone);
  if (candidates.empty()) {
    constexpr float kUntilNextTry = 2;
    _targetZone = nullptr;
    // With no zone open the worker waits in the painting state, where the timers run, and tries
    // again after 2 seconds. Its own position as the target keeps it standing.
    _state = PKB_Worker_State::Painting;
    _stateTimer = _wanderTimer = kUntilNextTry;
    _targetPoint = GetTransform().Position();
    return;
  }
  _targetZone = PickLeastCrowdedZone(candidates);
  ++_targetZone->workers;
  _targetPoint = _targetZone->RandomPoint();
  _state = PKB_Worker_State::MoveToField;
}

// Among equally crowded zones a larger one is more likely.
PKB_Worker::Zone PKB_Worker::PickLeastCrowdedZone(const std::vector<Zone>& candidates) {
  auto workers = [](const Zone& zone) { return zone->workers; };
  // Needs at least one candidate, which PickNewField ensures by returning early.
  const int fewest = workers(*std::ranges::min_element(candidates, {}, workers));
  return *PickWeighted(candidates, [fewest](const Zone& zone) {
    // With 1, 0 and 0 workers and areas of 50, 30 and 10, the weights are 0, 30 and 10, so the
    // second zone is drawn three times in four. The minimum of 0.01 keeps a zone without area
    // drawable, as PickWeighted would return null if all weights were 0.
    return zone->workers == fewest ? std::max(0.01f, zone->Area()) : 0;
  });
}

void PKB_Worker::PickWanderPoint() {
  _wanderTimer = Random::Global().Range(_wanderIntervalMin, _wanderIntervalMax);
  if (_targetZone) _targetPoint = _targetZone->RandomPoint();
}

// ---- Each frame

void PKB_Worker::Tick() {
  if (!_character) return;
  const bool hasArrived = _character->HasArrived(_targetPoint, _arriveThreshold);
  if (_state == PKB_Worker_State::MoveToField) {
    if (hasArrived) {
      _state = PKB_Worker_State::Painting;
      // The time on a field starts on arrival, so a long walk does not shorten it.
      _stateTimer = Random::Global().Range(_paintDurationMin, _paintDurationMax);
      PickWanderPoint();
    }
  } else {
    _stateTimer -= Clock::Delta();
    _wanderTimer -= Clock::Delta();
    if (hasArrived || _wanderTimer <= 0) PickWanderPoint();
    if (_stateTimer <= 0) PickNewField();
  }
  _character->Walk(_targetPoint - GetTransform().Position());
}

}  // namespace Game
