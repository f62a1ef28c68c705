#pragma once

namespace Game {

class CameraShaker {
 public:
  // stand-in: shaking cameras
  static void Shake(float /*amplitude*/, float /*frequency*/, float /*seconds*/) {}
};

}  // namespace Game
