#pragma once

#include "base/core/state/state_machine.h"
#include "engine/tween/tween_handle.h"

namespace Game {

class AI;

// Flies on a carpet from place to place within the tower's bounds, through its walls and now and
// then in a rush. Half-way it chooses where to go next and bends its way there.
class AI_State_Carpet : public Parlex::IStateMachine {
 public:
  explicit AI_State_Carpet(Ref<AI> ai) : _AI(std::move(ai)) {}

  Event<> OnComplete;  // at every place where it arrives

  void OnStart() override;
  void OnUpdate() override;
  void OnStop() override;

 private:
  void PickNewTarget(const Vec3& place);
  void TakeTarget(const Vec3& target, const Vec3& place);
  static Vec3 PickRandomPointInBounds(const Vec3& place);
  void PlanNextTarget(float distance);
  Vec3 BendToNextTarget(const Vec3& place);
  bool IsStuck(float distance);
  void ScheduleNextBoost();
  void SetBoost(float factor);

  Ref<AI> _AI;
  Vec3 _currentMoveDir{0, 0, 1};
  bool _requestNewTarget = true;
  Vec3 _targetPosition{0, 0, 0}, _nextTargetPosition{0, 0, 0};
  float _initialDistanceToTarget = 0;
  bool _plannedNextTarget = false;
  float _blendTimer = 0, _blendDuration = 0;
  float _stuckTimer = 0, _lastDistance = 0;  // to the target, at the last check

  TweenHandle _boost;
  float _originalMoveSpeedMultiplier = 1;
};

}  // namespace Game
