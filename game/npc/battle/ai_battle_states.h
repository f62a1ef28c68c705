#pragma once

#include "base/core/state/state_machine.h"

namespace Game {

class AI;
class Area_Battle;
class Character;

// The base of a warrior's states; it knows the warrior's area.
class AI_State_Battle : public Parlex::IStateMachine {
 public:
  explicit AI_State_Battle(Ref<AI> ai) : _AI(std::move(ai)) {}

 protected:
  Ref<Area_Battle> Area() const;

  Ref<AI> _AI;
};

// Walks to a place in the area, or is moved there when it gets stuck.
class AI_State_Battle_MoveToArea : public AI_State_Battle {
 public:
  using AI_State_Battle::AI_State_Battle;
  void OnStart() override;
  void OnUpdate() override;

 private:
  Vec3 _destination{0, 0, 0};
  float _stuckTimer = 0;
};

// Chases somebody in the area. AI_Attack does the striking.
class AI_State_Battle_Frenzy : public AI_State_Battle {
 public:
  using AI_State_Battle::AI_State_Battle;
  void OnStart() override;
  void OnUpdate() override;

 private:
  Ref<Character> ChooseTarget();  // and makes it the character's focus
  float DistanceToTarget() const;
};

// Walks about while it is alone, or guards the shop's stand while that gives something away.
class AI_State_Battle_PatrolInsideArea : public AI_State_Battle {
 public:
  using AI_State_Battle::AI_State_Battle;
  void OnStart() override;
  void OnUpdate() override;
  void OnStop() override;

 private:
  Vec3 _patrolDest{0, 0, 0};
};

}  // namespace Game
