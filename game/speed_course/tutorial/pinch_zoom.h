#pragma once

#include <optional>
#include <set>

#include "base/core/components/mono_cached.h"

class Joystick;
struct Touch;

namespace Game {

class CameraThirdPerson;

// Two fingers pull the camera away from the player and bring it back.
class ZTL_CameraPinchZoom : public MonoCached {
 public:
  void SetZoom(float zoom);  // 1 is the usual distance

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

 private:
  bool IsFromStick(const Touch& touch) const;
  bool IsForZoom(const Touch& touch);

  Ref<CameraThirdPerson> _camera;
  Ref<Joystick> _joystick;          // a finger that went down on it doesn't zoom
  std::optional<int> _stickFinger;  // until it is lifted, also when the stick has let go of it
  std::set<int> _fingers;           // those that may zoom
  float _zoomSpeed = 0.01f;         // per pixel
  float _maxZoom = 3;
  float _currentZoom = 1;
};

}  // namespace Game
