#pragma once

#include <functional>

#include "engine/core/maths.h"
#include "engine/scene/component.h"

namespace WelkorCommon {

// Waits until the player shakes the device: its acceleration has to swing back and forth often
// enough. The action then runs in every frame, until no swing has come for the longest time allowed
// between two.
class ShakeDetector : public Component {
 public:
  void WaitingShake(std::function<void()> action);
  void Stop() { _running = false; }

  void Describe(Fields& fields) override;
  void OnUpdate() override;

 private:
  void Restart(const Vec2& direction);

  int _numChangeAccelerationToShake = 3;
  float _maxTimeToChangeAcceleration = 0.5f;  // seconds
  float _minAngleChangeAcceleration = 30;     // degrees

  std::function<void()> _actionShake;
  bool _running = false;
  Vec2 _lastAcceleration{0, -1};
  double _lastTimeChangeAcceleration = 0;
  int _numChangeAcceleration = 0;
  float _lastAngle = 0;
};

}  // namespace WelkorCommon
