/*
 * Enters an enabled mover in the motor system's list, takes it out again when disabled, and
 * answers how fast the platform moves as a whole or at one point. The State behind these answers
 * is open to MotorSystem as a friend.
 */
#include "engine/motor/mover.h"

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/motor/motor_system.h"

REGISTER_TYPE(Mover, "Mover", Component);

Mover::Mover() : _state(std::make_unique<State>()) {}
Mover::~Mover() = default;

void Mover::OnEnable() {
  _state->pose.Jump(GetTransform());
  MotorSystem::Get().movers.push_back(this);
  ++MotorSystem::Get().moversVersion;
}

void Mover::OnDisable() {
  // Emptied, not erased, so the places of the other movers stay the same. Readers of the list must
  // expect null.
  for (Mover*& mover : MotorSystem::Get().movers)
    if (mover == this) mover = nullptr;
  ++MotorSystem::Get().moversVersion;
  _state->velocity = _state->angularVelocity = Vec3(0);
}

void Mover::SetController(IMoverController* controller) {
  _state->controller = controller;
  _state->controllerComponent = dynamic_cast<Component*>(controller);
  if (controller && !_state->controllerComponent)
    Log::Error("a mover's controller must be a component", this);
}

IMoverController* Mover::Controller() const {
  return _state->controllerComponent ? _state->controller : nullptr;
}

Vec3 Mover::Velocity() const { return _state->velocity; }

Vec3 Mover::VelocityAt(const Vec3& point) const {
  // Turning at (0, 2, 0), a point 3 along x from the pose adds (0, 0, -6).
  return _state->velocity + glm::cross(_state->angularVelocity, point - _state->pose.position);
}
