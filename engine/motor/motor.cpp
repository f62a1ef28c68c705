/*
 * Keeps a character motor's settings, its capsule and its working pose, and enters it in the motor
 * system's list while it is enabled. The movement itself is computed by MotorStep, which works on
 * the same State: requests such as MoveTo and ForceUnground are only noted here, and the next step
 * acts on them. OnCreate has to come before the first step, since a step dereferences the capsule
 * that is found or added there.
 */
#include "engine/motor/motor.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/motor/motor_system.h"
#include "engine/physics/rigid_body.h"

REGISTER_TYPE(Motor, "Motor", ColliderCarrier);

namespace {

// With a smaller radius, rounding errors in world coordinates would be too large to stand on the
// ground.
constexpr float kSmallestRadius = 0.02f;

}  // namespace

Motor::Motor() : _state(std::make_unique<State>()) {}
// Defaulted here and not in the header, because unique_ptr can only delete State where its
// definition is known.
Motor::~Motor() = default;

void Motor::Describe(Fields& fields) {
  fields("radius", _radius);
  fields("height", _height);
  fields("centerHeight", _centerHeight);
  fields("stableGroundLayers", _stableGroundLayers);
  fields("maxSlope", _maxSlope);
  fields("climbsSteps", _climbsSteps);
  fields("maxStepHeight", _maxStepHeight);
  fields("minStepDepth", _minStepDepth);
}

void Motor::OnCreate() {
  _state->capsule = Get<CapsuleCollider>();
  if (!_state->capsule) _state->capsule = Owner().Add<CapsuleCollider>();
  SetCapsule(_radius, _height, _centerHeight);
  CollisionWorld::Get().CarriersChanged(Owner());
}

void Motor::OnEnable() {
  // From here on the working pose leads and each step writes it to the transform, so it has to
  // start from where the object is now.
  _state->pose.Jump(GetTransform());
  _state->isListed = true;
  MotorSystem::Get().motors.push_back(this);
}

void Motor::OnDisable() {
  _state->isListed = false;
  // The entry is cleared, not erased, so that the others keep their places when a callback
  // disables a motor in mid-step. Whoever walks the list must expect null.
  for (Motor*& motor : MotorSystem::Get().motors)
    if (motor == this) motor = nullptr;
  // It stays where it is simulated, not where it was drawn.
  _state->pose.Begin(GetTransform());
}

void Motor::OnDestroy() { CollisionWorld::Get().CarriersChanged(Owner()); }

void Motor::SetController(IMotorController* controller) {
  _state->controller = controller;
  // The raw pointer is handed out only while this is set, so a controller that is no component is
  // logged and then counts as none.
  _state->controllerComponent = dynamic_cast<Component*>(controller);
  if (controller && !_state->controllerComponent)
    Log::Error("a motor's controller must be a component", this);
}

IMotorController* Motor::Controller() const {
  return _state->controllerComponent ? _state->controller : nullptr;
}

Ref<CapsuleCollider> Motor::Capsule() const { return _state->capsule; }

// The fields keep what was asked for, while the collider gets usable values: radius 0.01 and
// height 0.03 become 0.02 and 0.04 there. Before OnCreate there is no collider yet, so only the
// fields change.
void Motor::SetCapsule(float radius, float height, float centerHeight) {
  if (!IsFinite({radius, height, centerHeight}))
    return Log::Error("a capsule that is not finite is refused", this);
  _radius = radius;
  _height = height;
  _centerHeight = centerHeight;
  CapsuleCollider* capsule = _state->capsule.Get();
  if (!capsule) return;
  float solid = std::max(radius, kSmallestRadius);
  capsule->SetDirection(CapsuleDirection::Y);
  capsule->SetCenter({0, centerHeight, 0});
  capsule->SetRadius(solid);
  capsule->SetHeight(std::max(height, 2 * solid));
}

const Vec3& Motor::TransientPosition() const {
  // While unlisted, no step keeps the pose current, so it is read anew from the transform.
  if (!_state->isListed) _state->pose.Jump(GetTransform());
  return _state->pose.position;
}

void Motor::SetTransientPosition(const Vec3& position) {
  if (!IsFinite(position)) return Log::Error("a position that is not finite is refused", this);
  _state->pose.position = position;
}

const Quat& Motor::TransientRotation() const {
  if (!_state->isListed) _state->pose.Jump(GetTransform());
  return _state->pose.rotation;
}

Vec3 Motor::Up() const {
  const Quat& q = TransientRotation();
  // The rotated y axis written out, which holds for unit quaternions only. A quarter turn about x
  // (x = w = 0.7071) gives (0, 0, 1).
  return {2 * (q.x * q.y - q.w * q.z), 1 - 2 * (q.x * q.x + q.z * q.z),
          2 * (q.y * q.z + q.w * q.x)};
}
Vec3 Motor::Forward() const { return TransientRotation() * Vec3(0, 0, 1); }
Vec3 Motor::Right() const { return TransientRotation() * Vec3(1, 0, 0); }

void Motor::SetPositionAndRotation(const Vec3& position, const Quat& rotation) {
  if (!IsFinite(position) || !IsFinite({rotation.x, rotation.y, rotation.z}) ||
      !std::isfinite(rotation.w))
    return Log::Error("a pose that is not finite is refused", this);
  GetTransform().SetPositionAndRotation(position, rotation);
  _state->pose.Jump(GetTransform());
  // A goal or a mover from before would act on the new place: the next step would head for the old
  // goal, or add the speed of the mover left behind.
  _state->moveTo.reset();
  _state->mover = nullptr;
  if (!Clock::IsInStep()) return;
  // A teleport touches nothing on its way.
  CollisionWorld& world = CollisionWorld::Get();
  world.Flush();
  for (ColliderShape* shape : world.carriedShapes)
    if (shape->IsCarriedBy(*this)) shape->stepStart = shape->Center();
}

void Motor::SetPosition(const Vec3& position) {
  SetPositionAndRotation(position, TransientRotation());
}

void Motor::SetRotation(const Quat& rotation) {
  SetPositionAndRotation(TransientPosition(), rotation);
}

void Motor::MoveTo(const Vec3& position) {
  if (!IsFinite(position)) return Log::Error("a position that is not finite is refused", this);
  _state->moveTo = position;
}

const Vec3& Motor::BaseVelocity() const { return _state->baseVelocity; }

void Motor::SetBaseVelocity(const Vec3& velocity) {
  if (!IsFinite(velocity)) return Log::Error("a velocity that is not finite is refused", this);
  _state->baseVelocity = velocity;
}

Vec3 Motor::TangentToSurface(const Vec3& velocity, const Vec3& normal) const {
  // The inner product is a level axis across the heading, the outer one turns it into the surface.
  // With up (0, 1, 0), velocity (3, -2, 0) and normal (-0.6, 0.8, 0) the result is (0.8, 0.6, 0).
  // Speed is lost, so callers scale it themselves.
  return Unit(glm::cross(normal, glm::cross(velocity, Up())));
}

GroundReport& Motor::Ground() { return _state->ground; }
const GroundReport& Motor::Ground() const { return _state->ground; }
const GroundReport& Motor::PreviousGround() const { return _state->previousGround; }

void Motor::ForceUnground(float seconds) {
  _state->groundedFrom =
      std::max(_state->groundedFrom, Clock::StepTime() + static_cast<double>(seconds));
}

LayerMask Motor::CollidableLayers() const {
  LayerMask mask;
  for (int layer = 0; layer < 32; ++layer)
    if (Layers::Meet(Owner().Layer(), layer)) mask = mask | LayerMask::Of(layer);
  return mask;
}

// Zero turns step climbing off, as StepUp then gives up at once.
void Motor::SetMaxStepHeight(float height) { _maxStepHeight = std::max(height, 0.0f); }
void Motor::SetMinStepDepth(float depth) { _minStepDepth = std::max(depth, 0.0f); }

bool Motor::Feels(Collider& other) {
  IMotorController* controller = Controller();
  if (!controller) return true;
  try {
    return controller->ColliderValid(other);
  } catch (const std::exception& error) {
    Log::Error(error.what(), this);
    // When the callback fails the collider stays solid, so that an error doesn't drop the
    // character through the floor.
    return true;
  }
}

Vec3 Motor::SpeedBeforeContact(const Vec3& point) const {
  // A step sets this after UpdateVelocity and before obstacles slow the motor down. It is the same
  // for every point; a disabled motor leaves the answer to its rigid body.
  if (IsActiveAndEnabled()) return _state->speedBeforeContact;
  Ref<RigidBody> body = Get<RigidBody>();
  return body ? body->SpeedBeforeContact(point) : Vec3(0);
}

float Motor::ContactMass() const {
  Ref<RigidBody> body = Get<RigidBody>();
  return body ? body->Mass() : 1.0f;
}
