#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/clock.h"
#include "engine/motor/motor.h"
#include "engine/motor/mover.h"
#include "engine/physics/collision_world.h"
#include "engine/physics/step_pose.h"

struct Motor::State {
  IMotorController* controller = nullptr;
  Ref<Component> controllerComponent;
  Ref<CapsuleCollider> capsule;

  StepPose pose;  // its position and rotation are the working ones within a step
  Vec3 baseVelocity{0, 0, 0};
  Vec3 speedBeforeContact{0, 0, 0};
  GroundReport ground, previousGround;
  double groundedFrom = -1;  // no ground before this time of the step clock
  std::optional<Vec3> moveTo;

  Ref<Mover> mover;  // that carries it
  uint32_t groundCollider = 0, moversSeen = 0;
  Ref<Mover> groundMover;  // of that collider
  bool isListed = false;
  std::string lastError;

  bool IsKeptOffGround() const { return Clock::StepTime() < groundedFrom - 1e-4; }
};

// One motor's way through one physics step: what is around its capsule, the ground below it, and
// how far it gets.
class MotorStep {
 public:
  // What can be in a motor's way: a shape, or one triangle of a mesh.
  struct Obstacle {
    ColliderShape* shape;
    int triangle;  // -1: the whole shape
    Vec3 low, high;
  };
  struct Near {
    size_t obstacle;
    Gap gap;
  };
  struct Found {
    std::vector<Obstacle> obstacles;
    std::vector<Triangle> triangles;
    std::vector<Near> near;
    std::vector<MotorHit> underfoot;
  };

  MotorStep(Motor& motor, Found& found);

  void Run(float delta);
  // Follows the mover underfoot to this place and turns with it.
  void Carry(const Mover& mover, const Vec3& goal, const Quat& turn);
  void Complain(const std::string& text, const Object* about);

 private:
  struct Hit {
    float distance = 0;
    Gap gap;
    const Obstacle* obstacle = nullptr;
  };
  struct Surface {
    bool found = false;
    float depth = 0;
    Vec3 normal{0, 1, 0};
    int layer = 0;
  };

  void LookAhead(float delta);
  void MoveAsAsked();
  void UpdateGround(float delta);
  void UpdateRotation(float delta);
  Vec3 NewVelocity(float delta);

  void TakeCapsule();
  void Gather(const Vec3& way);
  void GatherMore(const Vec3& way);
  void FeelAround();
  void PushOut();
  void ProbeGround(float delta);
  bool IsSettled() const;
  bool DropToGround(float reach, float& drop);
  const ColliderShape* JudgeUnderfoot(bool wasStable);
  void JudgeGround(const Obstacle& obstacle, const Gap& gap, bool wasStable);
  void StandOn(const ColliderShape* shape, float delta);
  void LoseGround();
  void Slide(Vec3& velocity, float delta);
  Vec3 AlongGround(const Vec3& velocity, const Vec3& ground) const;
  bool AskIfStandable(const Hit& hit);
  void SlipOver(Vec3& velocity, const Vec3& before, const Vec3& normal, bool isGround) const;
  bool StepUp(const Vec3& way, float length, float& done);
  void MoveSwept(const Vec3& way);

  Gap GapTo(const Obstacle& obstacle, const Vec3& shift) const;
  bool Sweep(const Vec3& shift, const Vec3& way, float length, float keep, Hit& hit) const;
  Surface SurfaceBelow(const Vec3& point, float depth) const;
  bool IsStandable(const Vec3& normal, int layer) const;
  Vec3 LowerEnd() const { return _state->pose.position + _toLower; }

  template <class Call>
  bool Ask(Call&& call);

  Motor* _motor;
  Motor::State* _state;
  Found& _found;
  float _radius = 0, _leastUp = 0;
  Vec3 _up{0, 1, 0}, _toLower{0, 0, 0}, _toUpper{0, 0, 0};
  float _probe = 0;                 // how far below its feet it looks for the ground
  float _room = 0;                  // that is searched beside its way
  const Mover* _without = nullptr;  // carries it and is not in its way
  Vec3 _gatheredLow{0, 0, 0}, _gatheredHigh{0, 0, 0};
};
