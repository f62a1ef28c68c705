/*
 * Hands its goal to the route it owns and walks the object along the corners that the route
 * returns. Enabling joins the navigation world and plans again from the present position;
 * disabling leaves the world but keeps the goal in the route.
 */
#include "engine/navigation/path_follower.h"

#include "engine/core/type_registry.h"
#include "engine/navigation/navigation_world.h"
#include "engine/navigation/route.h"
#include "engine/scene/transform.h"

REGISTER_TYPE(PathFollower, "PathFollower", Component);

PathFollower::PathFollower() : _route(std::make_unique<Route>()) {}
PathFollower::~PathFollower() = default;

void PathFollower::Describe(Fields& fields) {
  fields("maxSpeed", _maxSpeed);
  fields("turnSpeed", _turnSpeed);
  fields("movesObject", _movesObject);
}

void PathFollower::OnEnable() {
  _route->PlanAnew();
  _lastPosition = GetTransform().Position();
  NavigationWorld::Join(*this);
}

void PathFollower::OnDisable() {
  NavigationWorld::Leave(*this);
  _desiredVelocity = {0, 0, 0};
}

void PathFollower::SetDestination(const Vec3& destination) {
  // A goal with NaN or infinite parts is dropped, and the old one stays in force.
  if (_route->Goal() == destination || !IsFinite(destination)) return;
  _route->SetGoal(destination);
  _reached = false;
}

void PathFollower::ClearDestination() {
  _route->SetGoal(std::nullopt);
  _reached = false;
  _desiredVelocity = {0, 0, 0};
}

float PathFollower::RemainingDistance() const { return _route->Remaining(); }

// Moves along the way as far as the speed allows, around corners too.
void PathFollower::Move(float seconds) {
  Transform& transform = GetTransform();
  Vec3 begin = transform.Position(), position = begin;
  float left = _maxSpeed * seconds;
  // With 0.35 left and corners 0.2 and then 0.6 further on, the first is reached, and the
  // remaining 0.15 covers a quarter of the second stretch.
  for (const Vec3& corner : _route->Corners()) {
    float way = glm::distance(position, corner);
    if (way > left) {
      position += (corner - position) * (left / way);
      break;
    }
    position = corner;
    left -= way;
    if (_route->NextLink() && !_route->IsCrossing()) break;  // the link itself comes next frame
  }
  if (!_route->IsCrossing()) position = _route->OnGround(position);
  transform.SetPosition(position);
  // Height is left out so that a slope does not tilt the object.
  Vec3 heading(position.x - begin.x, 0, position.z - begin.z);
  if (SquaredLength(heading) > 1e-8f)
    transform.SetRotation(
        RotateTowards(transform.Rotation(), LookRotation(heading), _turnSpeed * seconds));
}
