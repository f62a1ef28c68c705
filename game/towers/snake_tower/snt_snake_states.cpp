/*
 * Holds the behaviour of the snake as one object per state, each steering the same snake by
 * reference. Patrol leads to Chase on sight, Chase leads to a look around or back to Patrol when
 * the target is lost, and the hurried return ends by time. Speed and head angle belong to the
 * snake, so the states that change them put them back in OnStop.
 */
#include "game/towers/snake_tower/snt_snake_states.h"

#include "engine/core/clock.h"
#include "game/character/character.h"
#include "game/towers/snake_tower/factory_snt_tower.h"

namespace Game {

constexpr float kLookAround = 2;       // seconds
constexpr float kLookAside = 60;       // degrees, to either side
constexpr float kHurry = 3;            // times its usual speed
constexpr float kNextNodeAtLeast = 2;  // metres

// The states keep a reference to the snake, so they must not outlive it. Stop has no object, and
// the snake stays idle in it.
void AddSnakeStates(Parlex::StateMachine<SNT_Snake_State>& machine, SNT_Snake& snake) {
  using State = SNT_Snake_State;
  machine.AddState(State::Patrol, std::make_shared<SNT_Snake_State_Patrol>(snake));
  machine.AddState(State::Chase, std::make_shared<SNT_Snake_State_Chase>(snake));
  machine.AddState(State::ReturnToPatrol, std::make_shared<SNT_Snake_State_ReturnToPatrol>(snake));
  machine.AddState(State::ReturnToPit, std::make_shared<SNT_Snake_State_ReturnToPit>(snake));
  machine.AddState(State::Stop);
}

// ---- Patrol

void SNT_Snake_State_Patrol::PickNode() {
  Ref<SNT_Tower_Floor> floor = _snake.Floor();
  _snake.SetPickedNode(floor ? floor->GetRandomNode(_snake.PickedNode()) : nullptr);
}

void SNT_Snake_State_Patrol::OnUpdate() {
  if (_snake.SeesPrey()) return _snake.SwitchState(SNT_Snake_State::Chase);
  // Without a node, as when there was no floor yet, it tries to pick one again on every update.
  if (!_snake.PickedNode() || _snake.Chase(_snake.PickedNode()->GetTransform().Position()))
    PickNode();
}

// ---- Chase

void SNT_Snake_State_Chase::OnStart() {
  // The boost is a share of the usual speed: 0.5 would give 1.5 times that speed.
  _snake.SetMoveSpeed(Factory_SNTTower::SnakeMoveSpeed() *
                      (1 + Factory_SNTTower::SnakeSpeedBoostWhenChasing()));
}
void SNT_Snake_State_Chase::OnStop() { _snake.SetMoveSpeed(Factory_SNTTower::SnakeMoveSpeed()); }

void SNT_Snake_State_Chase::OnUpdate() {
  _scanTimer += Clock::Delta();
  if (_scanTimer >= _scanInterval) {
    _scanTimer = 0;
    // A failed scan has already asked for another state, so no more steering from here.
    if (!Scan()) return;
  }
  if (!_snake.ChaseTarget()) return;
  // Between scans the snake still follows the target's current position. Only the choice of target
  // waits for the interval.
  _snake.Chase(_snake.ChaseTarget()->GetTransform().Position());
  _snake.BiteTargetIfNear();
}

bool SNT_Snake_State_Chase::Scan() {
  Ref<Character> previous = _snake.ChaseTarget(), found = _snake.PickNearestVisibleCharacter();
  if (!found && !previous) {
    _snake.SwitchState(SNT_Snake_State::Patrol);
    return false;
  }
  // Stored before GiveUp, because ReturnToPatrol sets out for this position as soon as it starts.
  _snake.SetLastKnownTargetPosition((found ? found : previous)->GetTransform().Position());
  _snake.SetChaseTarget(found);
  if (!found) _snake.GiveUp(previous);
  return static_cast<bool>(found);
}

// ---- Back to patrolling

void SNT_Snake_State_ReturnToPatrol::OnStart() {
  _waitTimer = 0;
  _movingToLastKnown = true;
  _snake.Chase(_snake.LastKnownTargetPosition());
}

void SNT_Snake_State_ReturnToPatrol::OnUpdate() {
  if (Ref<Character> found = _snake.PickNearestVisibleCharacter()) {
    _snake.SetChaseTarget(found);
    _snake.SetLastKnownTargetPosition(found->GetTransform().Position());
    _snake.SwitchState(SNT_Snake_State::Chase);
  } else if (_movingToLastKnown) {
    // The waiting time starts to count after the arrival, however long the way was.
    if (!_snake.Chase(_snake.LastKnownTargetPosition())) return;
    _snake.StandStill();
    _movingToLastKnown = false;
  } else {
    _waitTimer += Clock::Delta();
    // One full swing in kLookAround: 60 degrees to the right after 0.5 seconds, ahead at 1, 60 to
    // the left at 1.5, and ahead again at 2 when the patrol resumes.
    _snake.TurnHead(kLookAside * std::sin(2 * kPi * _waitTimer / kLookAround));
    if (_waitTimer >= kLookAround) _snake.SwitchState(SNT_Snake_State::Patrol);
  }
}

// ---- Back to its floor

void SNT_Snake_State_ReturnToPit::PickNode() {
  // Without a floor the earlier node stays picked.
  if (Ref<SNT_Tower_Floor> floor = _snake.Floor())
    _snake.SetPickedNode(floor->GetRandomNode(kNextNodeAtLeast, _snake.HeadPosition()));
}

void SNT_Snake_State_ReturnToPit::OnStart() {
  _timer = 0;
  _snake.SetMoveSpeed(Factory_SNTTower::SnakeMoveSpeed() * kHurry);
  PickNode();
}
void SNT_Snake_State_ReturnToPit::OnStop() {
  _snake.SetMoveSpeed(Factory_SNTTower::SnakeMoveSpeed());
}

void SNT_Snake_State_ReturnToPit::OnUpdate() {
  if (_snake.PickedNode() && _snake.Chase(_snake.PickedNode()->GetTransform().Position()))
    PickNode();
  _timer += Clock::Delta();
  // The time decides, not the arrival: until it is up, the snake hurries on from node to node.
  // SwitchState would refuse to leave this state.
  if (_timer >= Factory_SNTTower::SnakeReturnToPitDuration()) _snake.EndReturnToPit();
}

}  // namespace Game
