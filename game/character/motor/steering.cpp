/*
 * Holds the stateless arithmetic of moving a character: smoothing, turning upright, following
 * slopes, steering in the air and timing jumps. Callers pass in the motor and the current values.
 * Results are returned or written to the arguments, and TurnUp also shifts the motor's position.
 */
#include "game/character/motor/steering.h"

#include "engine/core/clock.h"
#include "engine/motor/motor.h"

namespace Game {

// Two half steps go as far as one whole step, so the frame rate doesn't matter. Rate 10 and delta
// 0.1 give 1 - 1/e, about 0.63.
float Steering::Approach(float rate, float delta) { return Clamp01(1 - std::exp(-rate * delta)); }

void Steering::TurnUp(Motor& motor, Quat& rotation, OrientationBonusMethod method,
                      const Vec3& gravity, float share) {
  Vec3 currentUp = rotation * kUp, targetUp = kUp;
  if (method == OrientationBonusMethod::TowardsGroundSlopeAndGravity && motor.Ground().stable) {
    Vec3 wanted = Normalized(glm::mix(motor.Up(), motor.Ground().normal, share));
    rotation = FromToRotation(currentUp, wanted) * rotation;
    // The capsule turns about its lower round end.
    float radius = motor.CapsuleRadius();
    motor.SetTransientPosition(motor.TransientPosition() + currentUp * radius -
                               (rotation * kUp) * radius);
    return;
  }
  // The slope method also ends here without stable ground and then turns against gravity. With
  // None the goal stays the world's up.
  if (method != OrientationBonusMethod::None) targetUp = -Normalized(gravity);
  Vec3 wanted = Normalized(glm::mix(currentUp, targetUp, share));
  rotation = FromToRotation(currentUp, wanted) * rotation;
}

Vec3 Steering::AlongGround(const Motor& motor, const Vec3& wish) {
  // The result lies in the ground's plane but keeps the length of the wish, so slopes don't change
  // the speed.
  Vec3 right = glm::cross(wish, motor.Up());
  return Normalized(glm::cross(motor.Ground().normal, right)) * glm::length(wish);
}

void Steering::PushInAir(const Motor& motor, Vec3& velocity, const Vec3& push, float most) {
  const Vec3 up = motor.Up(), level = ProjectOnPlane(velocity, up);
  // The sum is limited, not the push: level speed 4 and push 3 the same way with a limit of 5 add
  // only 1.
  Vec3 added = ClampLength(level + push, most) - level;
  if (motor.Ground().any && glm::dot(velocity + added, added) > 0) {
    // The level part of the slope's normal. Without the push along it, a character can't press
    // itself up the slope.
    const Vec3 wall = Normalized(glm::cross(glm::cross(up, motor.Ground().normal), up));
    added = ClampLength(level + ProjectOnPlane(added, wall), most) - level;
  }
  velocity += added;
}

float Steering::Stride(float shown, float wanted, float delta) {
  // This is for a change of 1, so a step of 0.03 s moves the value by 0.25.
  constexpr float kFromRunToStand = 0.12f;  // seconds
  return MoveTowards(shown, wanted, delta / kFromRunToStand);
}

bool Steering::IsPressFresh(double pressedAt, float graceTime) {
  constexpr float kRounding = 1e-4f;  // of the time until the next step
  return Clock::Time() - pressedAt <= std::max(graceTime, Clock::StepLength() + kRounding);
}

}  // namespace Game
