#include "engine/camera/free_look_rig.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/scene_object.h"

REGISTER_TYPE(FreeLookRig, "FreeLookRig", CameraView);

namespace {

// What a noise gain of 1 does to the camera.
constexpr float kNoiseDistance = 0.04f, kNoiseDegrees = 0.35f;

constexpr float kElbowRoom = 0.2f;     // metres round the camera that stay free
constexpr float kNearest = 5;          // metres from the point, to see the character
constexpr float kLeastRoom = 0.36f;    // share of the way upwards that must be free
constexpr float kAhead = 0.8f;         // metres that it looks ahead of the point from above
constexpr float kTimeToReturn = 0.3f;  // seconds, when an obstacle is gone
constexpr float kSwing = 40;           // metres a second, to the view from above
constexpr float kReachOfGround = 3;    // metres below the point
constexpr float kSteepest = 0.6f;      // metres up per metre

float Between(float from, float fromSlope, float to, float toSlope, float share) {
  float t = share, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * from + (t3 - 2 * t2 + t) * fromSlope + (3 * t2 - 2 * t3) * to +
         (t3 - t2) * toSlope;
}

// A smooth curve through three values at 0, 0.5 and 1 that never overshoots any of them.
float SmoothThrough(float low, float middle, float high, float share) {
  float first = middle - low, second = high - middle;
  float slope = first * second <= 0 ? 0 : 2 * first * second / (first + second);
  return share < 0.5f ? Between(low, first, middle, slope, share * 2)
                      : Between(middle, slope, high, second, share * 2 - 1);
}

Vec3 Direction(float heading) {
  return {std::sin(heading * kDegreesToRadians), 0, std::cos(heading * kDegreesToRadians)};
}
float HeadingOf(const Vec3& direction) {
  return std::atan2(direction.x, direction.z) * kRadiansToDegrees;
}
Vec3 Level(const Vec3& vector) { return {vector.x, 0, vector.z}; }

// Wanders between -1 and 1 without a visible rhythm.
float Wander(float time, float seed) {
  return (std::sin(time * 6.1f + seed) + std::sin(time * 9.7f + seed * 2.3f) +
          std::sin(time * 15.3f + seed * 4.1f)) /
         3;
}

// Ignores loose things and capsules: one sees past posts, bars and figures.
bool StandsFirm(const Ref<Collider>& collider) {
  if (collider.As<CapsuleCollider>()) return false;
  const Ref<RigidBody> body = collider->Body();
  return !body || body->IsKinematic();
}

}  // namespace

void CameraOrbit::Describe(Fields& fields) {
  fields("height", height);
  fields("radius", radius);
}

void FreeLookRig::Describe(Fields& fields) {
  CameraView::Describe(fields);
  fields("follow", _follow);
  fields("top", _orbits[0]);
  fields("middle", _orbits[1]);
  fields("bottom", _orbits[2]);
  fields("binding", _binding);
  fields("horizontalSpeed", _horizontalSpeed);
  fields("verticalSpeed", _verticalSpeed);
  fields("invertHorizontal", _invertHorizontal);
  fields("invertVertical", _invertVertical);
  fields("damping", _damping);
  fields("obstacles", _obstacles);
  fields("height", _height);
  fields("heading", _heading);
}

void FreeLookRig::OnCreate() {
  for (int i = 0; i < kOrbitCount; ++i) Noise(i);
}

void FreeLookRig::OnEnable() {
  CameraView::OnEnable();
  _placed = _isShown = _isHeld = false;
}

void FreeLookRig::SetOrbit(int index, const CameraOrbit& orbit) {
  if (index >= 0 && index < kOrbitCount) _orbits[static_cast<size_t>(index)] = orbit;
}

void FreeLookRig::SetHeight(float height) { _height = Clamp01(height); }

Ref<OrbitNoise> FreeLookRig::Noise(int orbit) {
  if (orbit < 0 || orbit >= kOrbitCount) return nullptr;
  Ref<OrbitNoise>& noise = _noises[static_cast<size_t>(orbit)];
  if (noise) return noise;
  for (const Ref<OrbitNoise>& authored : Owner().GetAllInChildren<OrbitNoise>(true))
    if (authored->Orbit() == orbit) return noise = authored;
  return noise = Owner().Add<OrbitNoise>([orbit](OrbitNoise& made) { made.SetOrbit(orbit); });
}

CameraOrbit FreeLookRig::OrbitAt(float height) const {
  const auto& [top, middle, bottom] = _orbits;
  return {SmoothThrough(bottom.height, middle.height, top.height, height),
          SmoothThrough(bottom.radius, middle.radius, top.radius, height)};
}

// Acts like a string: the camera stays where it is until the point pulls it along.
void FreeLookRig::FollowPoint(const Vec3& point, float delta) {
  Vec3 before = _followed;
  if (!_placed || _damping <= 0)
    _followed = point;
  else
    _followed += (point - _followed) * (1 - std::exp(-delta / _damping));
  if (!_placed || _binding == CameraBinding::WorldSpace) return;
  float radius = std::abs(OrbitAt(_height).radius);
  Vec3 string = Level(_followed - before) + Direction(_heading) * radius;
  if (radius > 0.01f && Level(_followed - before) != Vec3(0) && SquaredLength(string) > 1e-6f)
    _heading = HeadingOf(string);
}

// When a runner goes downhill, the ground behind it is higher: the camera then stays as high above
// the slope as above level ground. In the air nothing changes.
void FreeLookRig::RiseWithGround(float radius, float delta) {
  const std::optional<RayHit> ground =
      Physics::Raycast(_followed, -kUp, kReachOfGround, _obstacles);
  if (!ground) return;
  const Vec3& normal = ground->normal;
  const float slope = glm::dot(normal, Direction(_heading)) / std::max(normal.y, 0.01f);
  const float wanted = slope > kSteepest ? 0 : std::max(slope, 0.0f) * radius;
  _rise += (wanted - _rise) * (_placed ? 1 - std::exp(-delta / kTimeToReturn) : 1);
}

// Each value is used once, so that nothing keeps turning when its writer stops.
void FreeLookRig::Turn() {
  float turn = std::exchange(_horizontalInput, 0.0f) * _horizontalSpeed;
  float rise = std::exchange(_verticalInput, 0.0f) * _verticalSpeed;
  if (!std::isfinite(turn) || !std::isfinite(rise)) return;
  _heading = Repeat(_heading + (_invertHorizontal ? -turn : turn), 360);
  _height = Clamp01(_height + (_invertVertical ? -rise : rise));
}

bool FreeLookRig::IsInsideObstacle(const Vec3& place) const {
  std::array<Ref<Collider>, 16> around;
  return std::ranges::any_of(Physics::OverlapSphere(place, kElbowRoom, around, _obstacles),
                             &StandsFirm);
}

// How far the way is free of solid obstacles. Beside a fallen character the point may lie inside
// the ground; then nothing is in the way.
float FreeLookRig::FreeWay(const Vec3& way, float length) const {
  if (IsInsideObstacle(_followed)) return length;
  for (float passed = 0; passed < length;) {
    const std::optional<RayHit> hit =
        Physics::SphereCast(_followed + way * passed, kElbowRoom, way, length - passed, _obstacles);
    if (!hit) break;
    passed += hit->distance;
    if (StandsFirm(hit->collider)) return passed;
    passed += 0.01f;
  }
  return length;
}

// Moves the camera in front of obstacles at once, and slowly back when they are gone.
Vec3 FreeLookRig::BeforeObstacles(const Vec3& wanted, float delta) {
  const float length = glm::distance(wanted, _followed);
  if (length < 0.01f) return wanted;
  const Vec3 way = (wanted - _followed) / length;
  _heldBack = std::max(length - FreeWay(way, length),
                       _placed ? _heldBack * std::exp(-delta / kTimeToReturn) : 0);
  const float nearest = std::min(kNearest, length), left = std::max(length - _heldBack, 0.02f);
  if (left >= nearest) return _followed + way * left;

  // With its back to a wall it looks from above.
  const Vec3 above = way * left + kUp * (nearest - left);
  const float most = glm::length(above), free = FreeWay(above / most, most);
  if (free > most * kLeastRoom) {
    const Vec3 place = _followed + above * (free / most);
    return above.y > glm::length(Level(above)) ? SwingTo(place, delta) : place;
  }
  _heldBack = 0;  // no room for it anywhere: it looks through the obstacle
  return wanted;
}

// A cut to the view from above would confuse players. On its way the camera leaves out whatever is
// solid.
Vec3 FreeLookRig::SwingTo(const Vec3& above, float delta) {
  const Vec3 goal = above - _followed;
  const float length = _placed ? glm::distance(_way, goal) : 0;
  float passed = kSwing * delta;
  while (passed < length && IsInsideObstacle(_followed + MoveTowards(_way, goal, passed)))
    passed += kElbowRoom;
  return passed < length ? _followed + MoveTowards(_way, goal, passed) : above;
}

std::optional<CameraPose> FreeLookRig::Place(float delta) {
  Transform* point = _follow.Get();
  if (!point) {
    if (!_complained) Log::Error("this camera has no point to follow", this);
    _complained = true;
    _horizontalInput = _verticalInput = 0;
    return std::nullopt;
  }
  _complained = false;
  if (_isHeld) return std::nullopt;
  FollowPoint(point->Position(), delta);
  Turn();
  CameraOrbit orbit = OrbitAt(_height);
  RiseWithGround(orbit.radius, delta);
  _position = _followed - Direction(_heading) * orbit.radius + kUp * (orbit.height + _rise);
  _position = BeforeObstacles(_position, delta);
  _way = _position - _followed;
  const float fromAbove =
      Clamp01(1 - 2 * glm::length(Level(_followed - _position)) / std::max(orbit.radius, 0.01f));
  Vec3 look = _followed + Direction(_heading) * (kAhead * fromAbove) - _position;
  if (SquaredLength(look) > 1e-6f) _rotation = LookRotation(glm::normalize(look));
  _placed = _isShown = true;
  return WithNoise({_position, _rotation, _lens}, delta);
}

void FreeLookRig::ForceCamera(const Vec3& position, const Quat& rotation) {
  Transform* point = _follow.Get();
  Vec3 forward = rotation * kForward;
  Vec3 away = point ? point->Position() - position : forward;
  if (SquaredLength(Level(away)) < 1e-4f) away = forward;
  if (SquaredLength(Level(away)) > 1e-6f) _heading = Repeat(HeadingOf(away), 360);

  // The height from which the point is seen at the same slope.
  float slope = std::atan2(-away.y, glm::length(Level(away)));
  float nearest = std::numeric_limits<float>::max();
  for (int i = 0; i <= 200; ++i) {
    CameraOrbit orbit = OrbitAt(static_cast<float>(i) / 200);
    float difference = std::abs(std::atan2(orbit.height, std::max(orbit.radius, 0.0f)) - slope);
    if (difference >= nearest) continue;
    nearest = difference;
    _height = static_cast<float>(i) / 200;
  }
  _position = position;
  _rotation = rotation;
  _placed = _isHeld = false;
}

CameraPose FreeLookRig::WithNoise(const CameraPose& pose, float delta) {
  // Blends the shaking of the orbits in the same way as the orbits.
  float shares[kOrbitCount] = {Clamp01(_height * 2 - 1), 1 - std::abs(_height * 2 - 1),
                               Clamp01(1 - _height * 2)};
  float amplitude = 0, frequency = 0;
  for (int i = 0; i < kOrbitCount; ++i) {
    const Ref<OrbitNoise>& noise = _noises[static_cast<size_t>(i)];
    if (!noise || !noise->IsEnabled()) continue;
    amplitude += noise->AmplitudeGain() * shares[i];
    frequency += noise->FrequencyGain() * shares[i];
  }
  if (amplitude == 0) return pose;
  _noiseTime = std::fmod(_noiseTime + delta * frequency, 1000.0f);
  Vec3 shift(Wander(_noiseTime, 1), Wander(_noiseTime, 2), Wander(_noiseTime, 3));
  Vec3 tilt(Wander(_noiseTime, 4), Wander(_noiseTime, 5), Wander(_noiseTime, 6));
  return {pose.position + pose.rotation * shift * (kNoiseDistance * amplitude),
          pose.rotation * EulerDegrees(tilt * (kNoiseDegrees * amplitude)), pose.lens};
}
