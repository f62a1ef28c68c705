#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

// What a motor found below its capsule in this step.
struct GroundReport {
  bool any = false;
  bool stable = false;  // it can be stood on: its slope and its layer allow it
  Vec3 normal{0, 1, 0};
};

struct MotorHit {
  Collider& collider;
  Vec3 point;
  Vec3 normal;  // out of the surface
};

// Decides how a motor's character turns and moves. Called in each physics step, in this order:
// BeforeUpdate, PostGrounding, UpdateRotation, UpdateVelocity, AfterUpdate; the hits come while
// the motor probes and moves, ColliderValid whenever it considers a solid collider.
class IMotorController {
 public:
  virtual ~IMotorController() = default;
  virtual void UpdateRotation(Quat& rotation, float delta) = 0;
  virtual void UpdateVelocity(Vec3& velocity, float delta) = 0;
  virtual void BeforeUpdate(float /*delta*/) {}
  virtual void PostGrounding(float /*delta*/) {}  // only while grounding is on
  virtual void AfterUpdate(float /*delta*/) {}
  virtual bool ColliderValid(Collider&) { return true; }  // false: the motor passes through it
  virtual void GroundHit(const MotorHit&) {}              // each step, also while standing still
  virtual void MovementHit(const MotorHit&) {}
  virtual void HitStability(const MotorHit&, bool& /*stable*/) {}
  virtual void DiscreteCollision(Collider&) {}
};

// Moves a character's capsule through the world, one whole physics step at a time: it stays out of
// walls, keeps to the ground, climbs steps and rides movers. The object's origin is at the feet.
class Motor : public ColliderCarrier {
 public:
  Motor();
  ~Motor() override;

  // Must be a component, too. Without one the character stands still.
  void SetController(IMotorController* controller);
  IMotorController* Controller() const;

  // ---- The capsule, on the own object
  Ref<CapsuleCollider> Capsule() const;
  float CapsuleRadius() const { return _radius; }
  float CapsuleHeight() const { return _height; }
  float CapsuleCenterHeight() const { return _centerHeight; }
  void SetCapsule(float radius, float height, float centerHeight);

  // ---- Where it is
  // In callbacks the transform still shows the pose at the step's start.
  const Vec3& TransientPosition() const;
  void SetTransientPosition(const Vec3& position);  // for UpdateRotation: shifts the working pose
  const Quat& TransientRotation() const;
  Vec3 Up() const;
  Vec3 Forward() const;
  Vec3 Right() const;

  // Moves there at once, without interpolation, even while the motor is disabled.
  void SetPositionAndRotation(const Vec3& position, const Quat& rotation);
  void SetPosition(const Vec3& position);
  void SetRotation(const Quat& rotation);
  // Moves there in the next step; obstacles stop it while solving is on.
  void MoveTo(const Vec3& position);

  // ---- How it moves
  // The velocity that the controller asked for, as far as obstacles allowed it. The speed of a
  // mover underfoot is not included.
  const Vec3& BaseVelocity() const;
  void SetBaseVelocity(const Vec3& velocity);
  // The direction along a surface that keeps the heading of a velocity.
  Vec3 TangentToSurface(const Vec3& velocity, const Vec3& normal) const;

  // ---- Ground
  GroundReport& Ground();  // the controller may write it
  const GroundReport& Ground() const;
  const GroundReport& PreviousGround() const;
  void ForceUnground(float seconds = 0.1f);  // neither probes nor snaps to ground meanwhile

  // ---- Settings, all of them free to change at any time
  bool SolvesMovement() const { return _solvesMovement; }  // off: moves through everything
  void SetSolvesMovement(bool on) { _solvesMovement = on; }
  bool UsesGrounding() const { return _usesGrounding; }
  void SetUsesGrounding(bool on) { _usesGrounding = on; }
  LayerMask StableGroundLayers() const { return _stableGroundLayers; }
  LayerMask CollidableLayers() const;           // those that the object's own layer meets
  float MaxSlope() const { return _maxSlope; }  // degrees
  bool ClimbsSteps() const { return _climbsSteps; }
  void SetClimbsSteps(bool on) { _climbsSteps = on; }
  float MaxStepHeight() const { return _maxStepHeight; }
  void SetMaxStepHeight(float height);
  float MinStepDepth() const { return _minStepDepth; }
  void SetMinStepDepth(float depth);

  void Describe(Fields& fields) override;
  // Starts early, so that its capsule is there when other components start.
  int ExecutionOrder() const override { return UpdateOrder::Bodies; }
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

  bool IsMotor() const override { return true; }
  bool Feels(Collider& other) override;
  Vec3 SpeedBeforeContact(const Vec3& point) const override;
  float ContactMass() const override;

 private:
  friend class MotorStep;
  friend class MotorSystem;
  struct State;

  float _radius = 0.3f, _height = 1.7f, _centerHeight = 0.85f;
  bool _solvesMovement = true, _usesGrounding = true;
  LayerMask _stableGroundLayers = LayerMask::Everything();
  float _maxSlope = 60;
  bool _climbsSteps = true;
  float _maxStepHeight = 0.3f, _minStepDepth = 0.1f;
  std::unique_ptr<State> _state;
};
