/*
 * Recognises a shake by counting swings of the acceleration. Each frame measures the angle from
 * the direction of the last counted swing to the present one; a large enough turn against the
 * previous one counts and becomes the new reference. Too long a pause restarts the count, and once
 * the count is reached the action is called.
 */
#include "sdk/toolbox/shake_detector.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/input/input.h"

namespace WelkorCommon {

REGISTER_TYPE(ShakeDetector, "WelkorCommon.ShakeDetector", Component);

void ShakeDetector::Describe(Fields& fields) {
  fields("numChangeAccelerationToShake", _numChangeAccelerationToShake);
  fields("maxTimeToChangeAcceleration", _maxTimeToChangeAcceleration);
  fields("minAngleChangeAcceleration", _minAngleChangeAcceleration);
}

void ShakeDetector::WaitingShake(std::function<void()> action) {
  _actionShake = std::move(action);
  _running = true;
  Restart({0, -1});
}

void ShakeDetector::Restart(const Vec2& direction) {
  _lastAcceleration = direction;
  _numChangeAcceleration = 0;
  // With 0 as the last angle the product in OnUpdate is 0, so the first swing may go either way.
  _lastAngle = 0;
  _lastTimeChangeAcceleration = Clock::UnscaledTime();
}

// Positive when it turns clockwise.
static float SignedAngle(const Vec2& from, const Vec2& to) {
  float lengths = glm::length(from) * glm::length(to);
  // A vector without length has no direction, and the division below would fail.
  if (lengths < 1e-15f) return 0;
  // Rounding can push the quotient slightly past 1, where acos gives no number.
  float angle = glm::degrees(std::acos(std::clamp(glm::dot(from, to) / lengths, -1.0f, 1.0f)));
  // From (0, 1) to (1, 0) this is 1 * 1 - 0 * 0 = 1, so the angle is +90.
  return to.x * from.y - to.y * from.x >= 0 ? angle : -angle;
}

void ShakeDetector::OnUpdate() {
  if (!_running) return;
  Vec2 acceleration(Input::Acceleration());
  double passed = Clock::UnscaledTime() - _lastTimeChangeAcceleration;
  if (passed >= static_cast<double>(_maxTimeToChangeAcceleration)) Restart(acceleration);

  float angle = SignedAngle(_lastAcceleration, acceleration);
  // With the default limits, turns of +40, -50 and +35 degrees count as three. A further +40 after
  // +40 does not count and leaves the reference where it is.
  if (_lastAngle * angle <= 0 && std::abs(angle) > _minAngleChangeAcceleration) {
    ++_numChangeAcceleration;
    _lastAcceleration = acceleration;
    _lastTimeChangeAcceleration = Clock::UnscaledTime();
    _lastAngle = angle;
  }
  if (_numChangeAcceleration < _numChangeAccelerationToShake) return;
  Log::Info("Shake Detected");
  // Calls a copy, since the action may call WaitingShake and so replace _actionShake while it is
  // still running.
  if (auto shake = _actionShake) shake();  // may wait for the next one
}

}  // namespace WelkorCommon
