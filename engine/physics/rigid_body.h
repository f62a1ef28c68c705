#pragma once

#include "engine/physics/collider.h"

enum class ForceMode {
  Force,           // over this physics step
  Impulse,         // at once
  Acceleration,    // over this physics step, whatever the mass
  VelocityChange,  // at once, whatever the mass
};
constexpr bool IsLasting(ForceMode mode) {
  return mode == ForceMode::Force || mode == ForceMode::Acceleration;
}
constexpr bool CountsMass(ForceMode mode) {
  return mode == ForceMode::Force || mode == ForceMode::Impulse;
}

// Motions a body may not make, along and about the world's axes.
struct FrozenAxes {
  bool positionX = false, positionY = false, positionZ = false;
  bool rotationX = false, rotationY = false, rotationZ = false;

  static constexpr FrozenAxes None() { return {}; }
  static constexpr FrozenAxes Position() { return {true, true, true, false, false, false}; }
  static constexpr FrozenAxes Rotation() { return {false, false, false, true, true, true}; }
  static constexpr FrozenAxes All() { return {true, true, true, true, true, true}; }
  void Describe(Fields& fields);
  bool operator==(const FrozenAxes&) const = default;
};

// Lets its object fall, fly and be pushed. A kinematic body follows its transform instead, takes
// no force and pushes free bodies. Beside a Motor it never falls by itself: with the motor on it
// is passive, with the motor off and not kinematic it takes a throw, without gravity.
// Values that are not finite are refused.
class RigidBody : public ColliderCarrier {
 public:
  RigidBody();
  ~RigidBody() override;

  float Mass() const;
  void SetMass(float mass);
  void SetCenterOfMass(const Vec3& center);  // metres along its axes; else its colliders' middle
  Vec3 Velocity() const;
  void SetVelocity(const Vec3& velocity);
  void SetAngularVelocity(const Vec3& velocity);  // radians a second, at most 10
  void SetAngularDrag(float drag);                // share of its turning that it loses in a second

  void SetGravity(bool on);
  bool IsKinematic() const;
  void SetKinematic(bool kinematic);
  void SetFrozen(const FrozenAxes& axes);
  void SetInterpolated(bool interpolated);  // drawn between two physics steps

  Vec3 Position() const;  // as simulated; a transform may be drawn between two steps
  Quat Rotation() const;

  // The character that this limb belongs to, wherever it hangs in the scene: it passes through that
  // character's capsule and other limbs.
  void SetCharacter(const Ref<ColliderCarrier>& motor);

  void AddForce(const Vec3& force, ForceMode mode = ForceMode::Force);
  void AddForceAt(const Vec3& force, const Vec3& point, ForceMode mode = ForceMode::Force);
  void AddTorque(const Vec3& torque, ForceMode mode = ForceMode::Force);
  // Pushes away from the centre, falling linearly to nothing at the radius.
  void AddExplosionForce(float force, const Vec3& center, float radius,
                         ForceMode mode = ForceMode::Force);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

  bool IsFree() const override;
  Vec3 SpeedBeforeContact(const Vec3& point) const override;
  float ContactMass() const override;
  const ColliderCarrier* Character() const override;

 private:
  friend class BodySimulation;
  struct State;
  bool BecomeFree();

  std::unique_ptr<State> _state;
};
