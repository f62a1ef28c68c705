#pragma once

#include "base/core/state/state_machine.h"
#include "engine/scene/component.h"

class Transform;

namespace Game {

class AI;

// Stays at its goal until its time is over or somebody comes near. In the air it goes on waiting.
class AI_State_Idle : public Parlex::IStateMachine {
 public:
  explicit AI_State_Idle(Ref<AI> ai) : _AI(std::move(ai)) {}

  void SetTimeOut(float seconds);
  void SetTargetDistance(const Ref<Transform>& target, float distance);

  Event<> OnComplete;  // again every frame until another state begins

  void OnStart() override { _time = 0; }
  void OnUpdate() override;

 private:
  void Complete();

  Ref<AI> _AI;
  float _time = 0, _timeOut = 0;
  Ref<Transform> _target;
  float _targetDistanceSqr = 0;
};

// Goes to its goal.
class AI_State_Chase : public Parlex::IStateMachine {
 public:
  explicit AI_State_Chase(Ref<AI> ai) : _AI(std::move(ai)) {}

  Event<> OnComplete;  // every frame while it is there

  void OnUpdate() override;

 private:
  Ref<AI> _AI;
};

// A mark for scenes, without effect: an NPC that has stopped has nothing to do.
class AI_State_Stop : public Component {};

}  // namespace Game
