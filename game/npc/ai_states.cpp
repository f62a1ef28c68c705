/*
 * Runs waiting and walking as states that move the AI each frame and raise OnComplete when their
 * condition holds. A wait is set up by one of two setters, with a time alone or with a target and
 * a longest time.
 */
#include "game/npc/ai_states.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/npc/ai.h"

namespace Game {

REGISTER_TYPE(AI_State_Stop, "Game.AI_State_Stop", Component);

constexpr float kLongestWait = 10;  // for somebody to come near, in seconds

void AI_State_Idle::SetTimeOut(float seconds) {
  // Without a target, time alone can end the wait.
  _target = nullptr;
  _timeOut = seconds;
  _targetDistanceSqr = 0;
}

void AI_State_Idle::SetTargetDistance(const Ref<Transform>& target, float distance) {
  _target = target;
  _timeOut = kLongestWait;
  // Kept squared to spare a root in each frame: 3 metres are compared as 9.
  _targetDistanceSqr = distance * distance;
}

void AI_State_Idle::OnUpdate() {
  _AI->JumpIfNecessary();
  _AI->MoveToGoal(false);
  _time += Clock::Delta();
  if (_time >= _timeOut) Complete();
  if (_target && SquaredLength(_AI->Character()->GetTransform().Position() - _target->Position()) <
                     _targetDistanceSqr)
    Complete();
}

void AI_State_Idle::Complete() {
  if (_AI->Character()->Controller()->IsStableOnGround()) OnComplete.Raise();
}

void AI_State_Chase::OnUpdate() {
  _AI->JumpIfNecessary();
  if (_AI->MoveToGoal(_AI->UsePathfinding)) OnComplete.Raise();
}

}  // namespace Game
