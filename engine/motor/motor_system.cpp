/*
 * Moves movers and then motors through each physics step and blends their poses for drawing. Start
 * hooks four MotorSystem methods into the frame loop: BeginStep takes the poses from the
 * transforms, StepMovers sets each mover's new pose and velocity and takes its riders along,
 * StepMotors runs a MotorStep per motor, and ShowPoses writes the blended poses. The two lists are
 * shared by all of them and may hold null entries until the next BeginStep, so each loop tests for
 * null.
 */
#include "engine/motor/motor_system.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"

namespace {

RunStatic<MotorSystem> s_system;

template <class T>
void DropEmpty(std::vector<T*>& list) {
  // Compacts only at the start of a step. Doing it inside a loop over the list would shift later
  // entries and skip one.
  std::erase(list, nullptr);
}

bool Start() {
  FrameLoop::Add(FrameSlot::StepBegin, [] { MotorSystem::Get().BeginStep(); });
  FrameLoop::Add(FrameSlot::Movers, [] { MotorSystem::Get().StepMovers(); });
  FrameLoop::Add(FrameSlot::Motors, [] { MotorSystem::Get().StepMotors(); });
  FrameLoop::Add(FrameSlot::Poses, [] { MotorSystem::Get().ShowPoses(); });
  return true;
}

const EngineModule s_module(StartOrder::Motors, "motor", &Start, [] {});

}  // namespace

MotorSystem& MotorSystem::Get() { return *s_system; }

void MotorSystem::BeginStep() {
  DropEmpty(motors);
  DropEmpty(movers);
  for (Mover* mover : movers) mover->_state->pose.Begin(mover->GetTransform());
  for (Motor* motor : motors) motor->_state->pose.Begin(motor->GetTransform());
}

void MotorSystem::ShowPoses() {
  // With a step time of 1.00, a time of 1.005 and a length of 0.02 the share is 0.25. The clamp
  // keeps a pose from being drawn beyond its two ends.
  float share = static_cast<float>((Clock::Time() - Clock::StepTime()) /
                                   static_cast<double>(Clock::StepLength()));
  share = Clamp01(share);
  for (Mover* mover : movers)
    if (mover) mover->_state->pose.Show(mover->GetTransform(), share);
  for (Motor* motor : motors)
    if (motor) motor->_state->pose.Show(motor->GetTransform(), share);
}

// ---- movers

void MotorSystem::StepMovers() {
  float delta = Clock::StepLength();
  // Goes by index because a controller runs inside the loop, and a list that grows would
  // invalidate iterators.
  for (size_t i = 0; i < movers.size(); ++i) {
    Mover* mover = movers[i];
    if (!mover) continue;
    Mover::State& state = *mover->_state;
    Vec3 oldPosition = state.pose.position, position = oldPosition;
    Quat oldRotation = state.pose.rotation, rotation = oldRotation;
    if (IMoverController* controller = mover->Controller()) {
      try {
        controller->UpdateMovement(position, rotation, delta);
      } catch (const std::exception& error) {
        // The flag is shared by all three complaints, so a mover logs one error in total. The goal
        // is reset because the controller may have changed it before throwing.
        if (!std::exchange(state.hasComplained, true)) Log::Error(error.what(), mover);
        position = oldPosition;
        rotation = oldRotation;
      }
    } else if (!std::exchange(state.hasComplained, true)) {
      Log::Error("a mover without a controller stands still", mover);
    }
    if (!movers[i]) continue;  // switched off by its own controller
    // A quaternion of almost no length has no direction and cannot be normalized below.
    if (!IsFinite(position) || !IsFinite(rotation) || glm::length(rotation) < 1e-6f) {
      if (!std::exchange(state.hasComplained, true))
        Log::Error("a mover's goal that is not finite is refused", mover);
      position = oldPosition;
      rotation = oldRotation;
    }
    rotation = glm::normalize(rotation);
    state.velocity = (position - oldPosition) / delta;
    Quat turn = rotation * glm::inverse(oldRotation);
    // A quaternion and its negative are the same rotation; a positive w picks the turn of at most
    // 180 degrees.
    if (turn.w < 0) turn = -turn;
    Vec3 axis(turn.x, turn.y, turn.z);
    float sine = glm::length(axis);
    // The vector part has the length sin(angle / 2). A quarter turn in 0.02 gives atan2(0.707,
    // 0.707) = 0.785, doubled 1.571, so 78.5 radians a second. Tiny sines are cut off to avoid
    // dividing by zero.
    state.angularVelocity =
        sine > 1e-7f ? axis * (2 * std::atan2(sine, turn.w) / (sine * delta)) : Vec3(0);
    // The velocities are set before this, so a mover that stops has zero speed and not its last
    // one.
    if (position == oldPosition && rotation == oldRotation) continue;
    state.pose.position = position;
    state.pose.rotation = rotation;
    state.pose.Write(mover->GetTransform());
    Carry(*mover, oldPosition, oldRotation);
  }
}

void MotorSystem::Carry(Mover& mover, const Vec3& oldPosition, const Quat& oldRotation) {
  const StepPose& pose = mover._state->pose;
  const Quat turn = pose.rotation * glm::inverse(oldRotation);
  for (Motor* motor : motors) {
    if (!motor || motor->_state->mover.Get() != &mover) continue;
    // The offset turns about the mover's old position: a rider 1 along x ends 1 along -z after a
    // quarter turn about y.
    const Vec3 offset = turn * (motor->_state->pose.position - oldPosition);
    MotorStep(*motor, _found).Carry(mover, pose.position + offset, turn);
  }
}

void MotorSystem::StepMotors() {
  const float delta = Clock::StepLength();
  for (size_t i = 0; i < motors.size(); ++i) {
    Motor* motor = motors[i];
    if (!motor) continue;
    const Motor::State& state = *motor->_state;
    MotorStep step(*motor, _found);
    if (!motor->Controller())
      step.Complain("a motor without a controller stands still", motor);
    else if (state.capsule && state.capsule->Shape())
      step.Run(delta);
  }
}
