/*
 * Holds a body's settings and motion and turns forces, torques and blasts into pushes that
 * BodySimulation applies. Whatever sets it moving first passes through BecomeFree, which needs an
 * active component and lets the simulation decide whether the body may move. Linear forces and
 * blasts end in AddForceAt, which splits them into an impulse and a turn about the centre of mass.
 * While the body is free its pose is read from the state shared with BodySimulation, otherwise
 * from the transform.
 */
#include "engine/physics/rigid_body.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/physics/body_simulation.h"

REGISTER_TYPE(RigidBody, "RigidBody", ColliderCarrier);

void FrozenAxes::Describe(Fields& fields) {
  fields("positionX", positionX);
  fields("positionY", positionY);
  fields("positionZ", positionZ);
  fields("rotationX", rotationX);
  fields("rotationY", rotationY);
  fields("rotationZ", rotationZ);
}

// Constructor and destructor stand here because the unique_ptr needs the complete State to delete
// it.
RigidBody::RigidBody() : _state(std::make_unique<State>()) {}
RigidBody::~RigidBody() {
  // A push after its OnDisable, while its object ended, has brought it back.
  if (_state->isFree) BodySimulation::Get().Remove(*this);
}

void RigidBody::Describe(Fields& fields) {
  fields("mass", _state->mass);
  fields("drag", _state->drag);
  fields("angularDrag", _state->angularDrag);
  fields("centerOfMass", _state->centerOfMass);
  fields("gravity", _state->usesGravity);
  fields("kinematic", _state->isKinematic);
  fields("interpolated", _state->isInterpolated);
  fields("frozen", _state->frozen);
}

void RigidBody::OnEnable() {
  // Describe exposes the mass without SetMass's check, so it is checked again here. The negated
  // comparison also catches NaN, which falls back to 1 as well.
  if (!(_state->mass > 0)) {
    Log::Error("a body needs a mass above 0", this);
    _state->mass = 1;
  }
  CollisionWorld::Get().CarriersChanged(Owner());
  BodySimulation::Get().Add(*this);
}

// Undoes OnEnable in reverse order.
void RigidBody::OnDisable() {
  BodySimulation::Get().Remove(*this);
  CollisionWorld::Get().CarriersChanged(Owner());
}

float RigidBody::Mass() const { return _state->mass; }

void RigidBody::SetMass(float mass) {
  // NaN fails the first test and infinity the second; the old mass then stays.
  if (!(mass > 0) || !std::isfinite(mass)) return Log::Error("a body needs a mass above 0", this);
  _state->mass = mass;
}

void RigidBody::SetCenterOfMass(const Vec3& center) {
  if (!IsFinite(center)) return Log::Error("a centre that is not finite is refused", this);
  _state->centerOfMass = center;
}

// Lets forces move the body from now on; false when that is impossible now.
bool RigidBody::BecomeFree() {
  if (!IsActiveAndEnabled()) return false;
  // Raised before RefreshFree, so that the simulation decides with the throw in view.
  _state->isThrown = true;
  BodySimulation::Get().RefreshFree(*this);
  if (_state->isFree) BodySimulation::Get().BuildSolid(*this);
  // A refused throw must not linger and free the body at some later refresh.
  if (!_state->isFree) _state->isThrown = false;
  return _state->isFree;
}

Vec3 RigidBody::Velocity() const { return _state->velocity; }

void RigidBody::SetVelocity(const Vec3& velocity) {
  if (!IsFinite(velocity)) return Log::Error("a velocity that is not finite is refused", this);
  if (BecomeFree()) _state->velocity = velocity;
}

void RigidBody::SetAngularVelocity(const Vec3& velocity) {
  if (!IsFinite(velocity)) return Log::Error("a velocity that is not finite is refused", this);
  if (BecomeFree()) _state->angularVelocity = ClampLength(velocity, 10);
}

void RigidBody::SetAngularDrag(float drag) {
  // Negated so that NaN is refused too; 0 is allowed.
  if (!(drag >= 0)) return Log::Error("a drag is not below 0", this);
  _state->angularDrag = drag;
}

void RigidBody::SetGravity(bool on) { _state->usesGravity = on; }
bool RigidBody::IsKinematic() const { return _state->isKinematic; }

void RigidBody::SetKinematic(bool kinematic) {
  if (_state->isKinematic == kinematic) return;
  _state->isKinematic = kinematic;
  // An inactive body just stores the flag; OnEnable hands it to the simulation later.
  if (IsActiveAndEnabled()) BodySimulation::Get().RefreshFree(*this);
}

void RigidBody::SetFrozen(const FrozenAxes& axes) { _state->frozen = axes; }
void RigidBody::SetInterpolated(bool interpolated) { _state->isInterpolated = interpolated; }

Vec3 RigidBody::Position() const {
  return _state->isFree ? _state->position : GetTransform().Position();
}
Quat RigidBody::Rotation() const {
  return _state->isFree ? _state->rotation : GetTransform().Rotation();
}

void RigidBody::SetCharacter(const Ref<ColliderCarrier>& motor) { _state->character = motor; }

const ColliderCarrier* RigidBody::Character() const { return _state->character.Get(); }

void RigidBody::AddForce(const Vec3& force, ForceMode mode) {
  if (!IsFinite(force)) return Log::Error("a force that is not finite is refused", this);
  if (!BecomeFree()) return;
  // Aimed at the centre of mass, the arm in AddForceAt is about zero and the body does not turn.
  AddForceAt(force, Position() + Rotation() * _state->massCenter, mode);
}

void RigidBody::AddForceAt(const Vec3& force, const Vec3& point, ForceMode mode) {
  if (!IsFinite(force) || !IsFinite(point))
    return Log::Error("a force that is not finite is refused", this);
  if (!BecomeFree()) return;
  // With mass 2, a step of 0.02 s and a force of 10, Force gives an impulse of 0.2, Acceleration
  // 0.4, Impulse 10 and VelocityChange 20.
  Vec3 impulse =
      force * (IsLasting(mode) ? Clock::StepLength() : 1) * (CountsMass(mode) ? 1 : _state->mass);
  Vec3 center = _state->position + _state->rotation * _state->massCenter;
  // An arm shorter than 0.0001 counts as none, so rounding in a centred force adds no spin.
  Vec3 arm = point - center;
  BodySimulation::Push(*this, impulse,
                       SquaredLength(arm) > 1e-8f ? glm::cross(arm, impulse) : Vec3(0));
}

void RigidBody::AddTorque(const Vec3& torque, ForceMode mode) {
  if (!IsFinite(torque)) return Log::Error("a torque that is not finite is refused", this);
  if (!BecomeFree()) return;
  Vec3 turn = torque * (IsLasting(mode) ? Clock::StepLength() : 1);
  // Modes that ignore mass change the spin directly, and SetAngularVelocity limits the result to
  // 10.
  if (CountsMass(mode))
    BodySimulation::Push(*this, Vec3(0), turn);
  else
    SetAngularVelocity(_state->angularVelocity + turn);
}

void RigidBody::AddExplosionForce(float force, const Vec3& center, float radius, ForceMode mode) {
  if (!(radius > 0) || !BecomeFree()) return;
  Vec3 own = Position() + Rotation() * _state->massCenter;
  Vec3 way = own - center;
  float distance = glm::length(way);
  if (distance >= radius) return;
  // At the very centre there is no direction to divide out, so the blast pushes up.
  Vec3 direction = distance > 1e-5f ? way / distance : kUp;
  // Force 100 with radius 4 at distance 1 leaves 75.
  AddForceAt(direction * (force * (1 - distance / radius)), own, mode);
}

bool RigidBody::IsFree() const { return _state->isFree; }
// Adds the share of the spin to the linear speed: a turn of (0, 0, 2) at a point 1 along x from
// the centre adds 2 along y.
Vec3 RigidBody::SpeedBeforeContact(const Vec3& point) const {
  Vec3 center = _state->position + _state->rotation * _state->massCenter;
  return _state->speedBefore + glm::cross(_state->turnBefore, point - center);
}
float RigidBody::ContactMass() const { return _state->mass; }
