#pragma once

#include <optional>
#include <utility>

#include "engine/core/maths.h"

namespace Game {

// Stops a character in mid-air and lets it go on later with the same velocity.
class MidAirRest {
 public:
  void Set(bool on) { _isOn = on; }
  bool IsOn() const { return _isOn; }
  bool Holds() const { return _velocityBefore.has_value(); }
  void Forget() { _velocityBefore.reset(); }  // the stored velocity

  // True while the character hangs.
  bool Apply(Vec3& velocity, bool isInTheAir) {
    if (!_isOn || !isInTheAir) {
      if (_velocityBefore) velocity = *std::exchange(_velocityBefore, std::nullopt);
      return false;
    }
    if (!_velocityBefore) _velocityBefore = velocity;
    velocity = Vec3(0);
    return true;
  }

 private:
  bool _isOn = false;
  std::optional<Vec3> _velocityBefore;
};

}  // namespace Game
