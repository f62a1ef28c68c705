#pragma once

#include <array>

#include "engine/camera/camera_view.h"
#include "engine/camera/orbit_noise.h"
#include "engine/core/enum_names.h"
#include "engine/scene/layers.h"

// How the camera's heading follows the point it looks at.
enum class CameraBinding {
  SimpleFollowWorldUp,  // hangs on it as on a string
  WorldSpace,           // keeps its heading in the world
};
ENUM_NAMES(CameraBinding, SimpleFollowWorldUp, WorldSpace)

// One of the three circles round the followed point.
struct CameraOrbit {
  float height = 0, radius = 0;
  void Describe(Fields& fields);
  bool operator==(const CameraOrbit&) const = default;
};

// The camera behind a character. The player turns it round the followed point and moves it on a
// smooth line through three orbits: 0 top, 1 middle, 2 bottom. Obstacles between the two bring the
// camera closer to the point.
class FreeLookRig : public CameraView {
 public:
  static constexpr int kOrbitCount = 3;

  // The point that the camera follows and looks at. Without one the camera holds its pose.
  const Ref<Transform>& Follow() const { return _follow; }
  void SetFollow(const Ref<Transform>& point) { _follow = point; }

  int OrbitCount() const { return kOrbitCount; }
  const CameraOrbit& Orbit(int index) const { return _orbits.at(static_cast<size_t>(index)); }
  void SetOrbit(int index, const CameraOrbit& orbit);  // other indexes are ignored
  Ref<OrbitNoise> Noise(int orbit);                    // made by the rig when not authored

  // Look input, used once by the next frame's camera. It turns by value x axis speed, whatever the
  // length of the frame.
  void SetHorizontalInput(float value) { _horizontalInput = value; }
  void SetVerticalInput(float value) { _verticalInput = value; }

  float Heading() const { return _heading; }  // degrees about the up axis of the world
  float Height() const { return _height; }    // 0 bottom orbit, 0.5 middle, 1 top
  void SetHeight(float height);

  void SetBinding(CameraBinding binding) { _binding = binding; }  // does not move the camera

  // Call this after a teleport: the camera follows at once, from the same angle as before.
  void JumpToPoint() { _placed = false; }
  // Keeps the picture as it is until ForceCamera.
  void Hold() { _isHeld = _isShown; }
  // Moves there at once, and works out heading and height from the pose.
  void ForceCamera(const Vec3& position, const Quat& rotation);

  // Where the camera was last placed, with damping but without the noise.
  const Vec3& FinalPosition() const { return _position; }

  std::optional<CameraPose> Place(float delta) override;

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;

 private:
  CameraOrbit OrbitAt(float height) const;
  void FollowPoint(const Vec3& point, float delta);
  void Turn();
  void RiseWithGround(float radius, float delta);
  bool IsInsideObstacle(const Vec3& place) const;
  float FreeWay(const Vec3& way, float length) const;
  Vec3 BeforeObstacles(const Vec3& wanted, float delta);
  Vec3 SwingTo(const Vec3& above, float delta);
  CameraPose WithNoise(const CameraPose& pose, float delta);

  Ref<Transform> _follow;
  std::array<CameraOrbit, kOrbitCount> _orbits{{{4.5f, 1.75f}, {2.5f, 3}, {0.4f, 1.3f}}};
  CameraBinding _binding = CameraBinding::SimpleFollowWorldUp;
  float _horizontalSpeed = 1;  // degrees per unit of input
  float _verticalSpeed = 1;    // share of the way from bottom to top per unit of input
  bool _invertHorizontal = false, _invertVertical = false;
  float _damping = 0;  // seconds the camera lags behind the point
  LayerMask _obstacles = LayerMask::Of(0);
  float _height = 0.5f;
  float _heading = 0;

  float _horizontalInput = 0, _verticalInput = 0;
  std::array<Ref<OrbitNoise>, kOrbitCount> _noises;
  bool _placed = false;
  bool _isShown = false, _isHeld = false;
  bool _complained = false;
  Vec3 _followed{0, 0, 0};  // the point as the damped camera sees it
  float _rise = 0;          // with the ground behind the point, in metres
  float _heldBack = 0;      // by obstacles, in metres
  Vec3 _way{0, 0, 0};       // from the point to the camera
  Vec3 _position{0, 0, 0};
  Quat _rotation{1, 0, 0, 0};
  float _noiseTime = 0;
};
