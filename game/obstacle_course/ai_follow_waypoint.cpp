#include "game/obstacle_course/ai_follow_waypoint.h"

#include "base/ui/extensions/extensions_list.h"
#include "engine/core/type_registry.h"
#include "game/obstacle_course/ai.h"
#include "game/obstacle_course/character.h"

namespace Obby {

REGISTER_TYPE(AIFollowWaypoint, "Obby.AIFollowWaypoint", Component);

static bool IsWaitingPlace(const Ref<Game::AI_Waypoint>& waypoint) {
  return waypoint && waypoint->Type() == Game::AI_Waypoint_Type::WaitForDistance;
}

void AIFollowWaypoint::OnCreate() { _ai = Get<AI>(); }

void AIFollowWaypoint::OnStart() {
  _ai->EventChaseComplete.Add(this, &AIFollowWaypoint::OnChaseComplete);
  _ai->EventIdleComplete.Add(this, &AIFollowWaypoint::OnIdleComplete);
  _ai->Character()->EventRevive().Add(this, &AIFollowWaypoint::FollowNearest);
  FollowNearest();
}

void AIFollowWaypoint::FollowNearest() {
  _waypointPrevious = _waypointNext = nullptr;
  _waypoint = Game::AI_Waypoint_Manager::Instance()->GetNearestWaypoint(
      _ai->Character()->GetTransform().Position());
  if (_waypoint) _ai->Chase(_waypoint->GetRandomPosition());
}

void AIFollowWaypoint::OnChaseComplete() {
  if (!_waypoint || _waypoint->Next().empty()) return _ai->Idle();
  _waypointNext = ExtensionsList::GetRandom(_waypoint->Next());
  if (IsWaitingPlace(_waypoint))
    _ai->IdleWaitForDistance(&_waypointNext->GetTransform(), _waypoint->Radius());
  else
    _ai->Idle();
}

void AIFollowWaypoint::OnIdleComplete() {
  if (!_waypoint) return;
  if (_waypointNext && _waypoint->IsReached(_ai->Character()->GetTransform().Position())) {
    _waypointPrevious = _waypoint;
    _waypoint = std::exchange(_waypointNext, nullptr);
  }
  if (IsWaitingPlace(_waypointPrevious))
    _ai->Chase(&_waypoint->GetTransform());
  else
    _ai->Chase(_waypoint->GetRandomPosition());
}

}  // namespace Obby
