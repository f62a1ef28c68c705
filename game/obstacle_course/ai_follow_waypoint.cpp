/*
 * Leads a bot along linked waypoints by answering the events of its AI. FollowNearest picks the
 * start, also after a revival; the end of a chase picks the next waypoint and starts a wait, and
 * the end of the wait moves on and starts the next chase. The manager supplies the list that the
 * nearest one is searched in.
 */
#include "game/obstacle_course/ai_follow_waypoint.h"

#include "base/ui/extensions/extensions_list.h"
#include "engine/core/type_registry.h"
#include "game/obstacle_course/ai.h"
#include "game/obstacle_course/character.h"

namespace Obby {

REGISTER_TYPE(AIWaypoint, "Obby.AIWaypoint", Game::AI_Waypoint);
REGISTER_TYPE(AIWaypointManager, "Obby.AIWaypointManager", Parlex::MonoBase)
    .Callable("Construct", &AIWaypointManager::Construct);
REGISTER_TYPE(AIFollowWaypoint, "Obby.AIFollowWaypoint", Component);

// ---- The waypoints

void AIWaypointManager::OnCreate() {
  MonoSingleton::OnCreate();
  if (_waypoints.empty()) Construct();
}

void AIWaypointManager::Construct() { _waypoints = Owner().GetAllInChildren<AIWaypoint>(true); }

Ref<AIWaypoint> AIWaypointManager::GetNearestWaypoint(const Vec3& point) const {
  // A missing entry counts as infinitely far, so it loses to any real waypoint. Of two equally
  // near ones the first wins.
  const auto nearest = std::ranges::min_element(_waypoints, {}, [&](const Ref<AIWaypoint>& one) {
    return one ? glm::distance(one->GetTransform().Position(), point) : INFINITY;
  });
  return nearest == _waypoints.end() ? nullptr : *nearest;
}

// ---- The bot that follows them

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
  _waypoint = AIWaypointManager::Instance()->GetNearestWaypoint(
      _ai->Character()->GetTransform().Position());
  if (_waypoint) _ai->Chase(_waypoint->GetRandomPosition());
}

void AIFollowWaypoint::OnChaseComplete() {
  if (!_waypoint || _waypoint->Next().empty()) return _ai->Idle();
  // Chosen before the wait, not after it, because a waiting place watches how near this next
  // waypoint is to the bot.
  _waypointNext = ExtensionsList::GetRandom(_waypoint->Next());
  if (IsWaitingPlace(_waypoint))
    _ai->IdleWaitForDistance(&_waypointNext->GetTransform(), _waypoint->Radius());
  else
    _ai->Idle();
}

void AIFollowWaypoint::OnIdleComplete() {
  if (!_waypoint) return;
  // Moves on only if the bot is still at its waypoint; otherwise the chase below leads back to the
  // same one.
  if (_waypointNext && _waypoint->IsReached(_ai->Character()->GetTransform().Position())) {
    _waypointPrevious = _waypoint;
    _waypoint = std::exchange(_waypointNext, nullptr);
  }
  // After a waiting place the bot follows the transform itself, which may move; a random position
  // is fixed once taken.
  if (IsWaitingPlace(_waypointPrevious))
    _ai->Chase(&_waypoint->GetTransform());
  else
    _ai->Chase(_waypoint->GetRandomPosition());
}

}  // namespace Obby
