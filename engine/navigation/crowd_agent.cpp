/*
 * Keeps what a character's owner reports, passes the goal on to the route, and takes part in
 * NavigationWorld only while enabled. Goals, positions and velocities that aren't finite are
 * dropped, so the last good value stays.
 */
#include "engine/navigation/crowd_agent.h"

#include <limits>

#include "engine/core/type_registry.h"
#include "engine/navigation/navigation_world.h"
#include "engine/navigation/route.h"
#include "engine/scene/transform.h"

REGISTER_TYPE(CrowdAgent, "CrowdAgent", Component);

CrowdAgent::CrowdAgent() : _route(std::make_unique<Route>()) {}
CrowdAgent::~CrowdAgent() = default;

void CrowdAgent::Describe(Fields& fields) {
  fields("maxSpeed", _maxSpeed);
  fields("radius", _radius);
  fields("height", _height);
  fields("handsOverLinks", _handsOverLinks);
}

void CrowdAgent::OnEnable() {
  _route->PlanAnew();
  NavigationWorld::Join(*this);
}

void CrowdAgent::OnDisable() {
  NavigationWorld::Leave(*this);
  _desiredVelocity = {0, 0, 0};
  EndLink();
}

void CrowdAgent::SetDestination(const Vec3& destination) {
  // Setting the same goal again leaves an arrived agent stopped, so an owner may repeat it every
  // frame.
  if (_route->Goal() == destination || !IsFinite(destination)) return;
  _route->SetGoal(destination);
  _arrived = _stopped = false;
}

float CrowdAgent::RemainingDistance() const {
  return _stopped ? std::numeric_limits<float>::max() : _route->Remaining();
}

Vec3 CrowdAgent::Position() const { return _position ? *_position : GetTransform().Position(); }

void CrowdAgent::SetPosition(const Vec3& position) {
  if (IsFinite(position)) _position = position;
}

void CrowdAgent::SetVelocity(const Vec3& velocity) {
  if (IsFinite(velocity)) _velocity = velocity;
}

void CrowdAgent::EndLink() {
  // OnDisable calls this whether or not a crossing is under way; the route hears of an end only if
  // one had begun.
  if (!_traversingLink) return;
  _traversingLink = false;
  _route->EndCrossing();
}
