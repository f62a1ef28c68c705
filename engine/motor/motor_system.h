#pragma once

#include <vector>

#include "engine/motor/motor_step.h"
#include "engine/physics/step_pose.h"

struct Mover::State {
  IMoverController* controller = nullptr;
  Ref<Component> controllerComponent;
  StepPose pose;
  Vec3 velocity{0, 0, 0}, angularVelocity{0, 0, 0};
  bool hasComplained = false;
};

// Runs movers and motors in every physics step.
class MotorSystem {
 public:
  static MotorSystem& Get();

  void BeginStep();
  void StepMovers();
  void StepMotors();
  void ShowPoses();  // between the last two steps

  std::vector<Motor*> motors;  // none where one has left
  std::vector<Mover*> movers;
  uint32_t moversVersion = 1;  // goes up when one joins or leaves

 private:
  void Carry(Mover& mover, const Vec3& oldPosition, const Quat& oldRotation);

  MotorStep::Found _found;  // buffers that every step uses again
};
