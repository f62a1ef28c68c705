/*
 * Implements the number, vector, rotation and pose helpers, all of them free of shared state.
 * Degenerate input such as zero vectors, equal ends or a zero length mostly gets a plain answer
 * (zero, no turn, the target itself) instead of a division by zero. The rotation functions build
 * on each other: LookRotation falls back to FromToRotation, which uses AngleAxis for opposite
 * directions, and FromMatrix ends in LookRotation. SmoothDamp is the one helper that needs its
 * caller to carry something, the velocity, from call to call.
 */
#include "engine/core/maths.h"

#include <algorithm>
#include <climits>
#include <cstdio>

// ---- Colours and boxes

namespace {

// Clamp01 lets NaN through and lround has no defined result for it, so NaN becomes 0 first. A
// channel of 0.5 gives 127.5, rounded up to 128.
unsigned ToByte(float channel) {
  return static_cast<unsigned>(std::lround(Clamp01(std::isnan(channel) ? 0 : channel) * 255));
}

int HexDigit(char letter) {
  if (letter >= '0' && letter <= '9') return letter - '0';
  if (letter >= 'a' && letter <= 'f') return letter - 'a' + 10;
  if (letter >= 'A' && letter <= 'F') return letter - 'A' + 10;
  return -1;
}

}  // namespace

std::string Color::ToHex() const {
  char text[10];
  std::snprintf(text, sizeof text, "#%02X%02X%02X%02X", ToByte(r), ToByte(g), ToByte(b), ToByte(a));
  // Opacity is judged after rounding: 0.999 becomes 255 and is left out like 1.
  return ToByte(a) == 255 ? std::string(text, 7) : text;
}

std::optional<Color> Color::FromHex(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  if (text.size() != 6 && text.size() != 8) return std::nullopt;
  // The last 1 stays when the text has six digits, which makes the colour opaque.
  float channels[4] = {0, 0, 0, 1};
  for (size_t i = 0; i < text.size(); i += 2) {
    int high = HexDigit(text[i]), low = HexDigit(text[i + 1]);
    if (high < 0 || low < 0) return std::nullopt;
    channels[i / 2] = static_cast<float>(high * 16 + low) / 255;
  }
  return Color{channels[0], channels[1], channels[2], channels[3]};
}

// Only ever grows the box. A default box is the point at the origin, so growing from it always
// includes the origin; start from the first point instead when that is not wanted.
void Bounds::Encapsulate(const Vec3& point) {
  *this = FromMinMax(glm::min(Min(), point), glm::max(Max(), point));
}

void Bounds::Encapsulate(const Bounds& other) {
  *this = FromMinMax(glm::min(Min(), other.Min()), glm::max(Max(), other.Max()));
}

// Points on any face count as inside, unlike in Rect, whose upper edges are outside.
bool Bounds::Contains(const Vec3& point) const {
  return glm::all(glm::lessThanEqual(glm::abs(point - center), extents));
}

Vec3 Bounds::ClosestPoint(const Vec3& point) const { return glm::clamp(point, Min(), Max()); }

// ---- Numbers

float InverseLerp(float from, float to, float value) {
  // Also works downwards: from 10 to 0 the value 2.5 gives -7.5 / -10 = 0.75.
  return from == to ? 0.0f : Clamp01((value - from) / (to - from));
}

float SmoothStep(float from, float to, float share) {
  float t = Clamp01(share);
  return from + (to - from) * (t * t * (3 - 2 * t));
}

float Repeat(float value, float length) {
  if (!(length > 0)) return 0;
  // Rounding down makes negative values wrap upwards: -1 with length 360 is -1 + 360 = 359. The
  // clamp catches rounding errors at either end, so the length itself can come out for a tiny
  // negative value.
  return std::clamp(value - std::floor(value / length) * length, 0.0f, length);
}

float PingPong(float value, float length) {
  // With length 5 the value 7 is 2 past the turning point, which gives 5 - 2 = 3.
  return length - std::abs(Repeat(value, length * 2) - length);
}

// nearbyint follows the current rounding mode, which by default sends halves to the even
// neighbour.
float RoundToEven(float value) { return std::nearbyint(value); }
double RoundToEven(double value) { return std::nearbyint(value); }

int ToInt(double value) {
  if (std::isnan(value)) return 0;
  // The clamp comes before the cast because casting a double outside the range of int is
  // undefined. A double holds both limits exactly.
  return static_cast<int>(std::clamp<double>(value, INT_MIN, INT_MAX));
}

float MoveTowards(float current, float target, float largestStep) {
  if (std::abs(target - current) <= largestStep) return target;
  return current + std::copysign(largestStep, target - current);
}

// From 0 to 10 at rest, with a smooth time of 0.3 and a delta of 1/60: omega is 6.67, x 0.111,
// decay 0.895. away is -10, pull -1.11, so next is 10 - 11.11 * 0.895 = 0.056 and the velocity
// 6.63.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float delta,
                 float largestSpeed) {
  if (delta <= 0) return current;
  // A critically damped spring; its decay e^-x is taken from a short series.
  smoothTime = std::max(0.0001f, smoothTime);
  float omega = 2 / smoothTime;
  float x = omega * delta;
  float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  float farthest = largestSpeed * smoothTime;
  // The speed limit works by shortening the distance: the spring pulls towards reached, which is
  // the real target only when it is near enough.
  float away = std::clamp(current - target, -farthest, farthest);
  float reached = current - away;
  float pull = (velocity + omega * away) * delta;
  velocity = (velocity - omega * pull) * decay;
  float next = reached + (away + pull) * decay;
  // Both true means risen past the target, both false means come down to or past it. Without the
  // stop at the target the stored velocity would carry on beyond it.
  if ((target > current) == (next > target)) {
    next = target;
    velocity = 0;
  }
  return next;
}

float DeltaAngle(float from, float to) {
  // From 10 to 350 this is 340, returned as -20. Exactly half a turn stays +180.
  float delta = Repeat(to - from, 360);
  return delta > 180 ? delta - 360 : delta;
}

float LerpAngle(float from, float to, float share) {
  // The result is not wrapped: halfway from 350 to 10 is 360.
  return from + DeltaAngle(from, to) * Clamp01(share);
}

// ---- Vectors

namespace {

template <class V>
V NormalizedOrZero(const V& vector) {
  float length = glm::length(vector);
  // A NaN length fails the comparison too and gives zero.
  return length > 1e-5f ? vector / length : V(0);
}

template <class V>
V Shortened(const V& vector, float longest) {
  float length = glm::length(vector);
  // An infinite limit never reaches the division, which SmoothDamp relies on for its default
  // speed.
  return length > longest ? vector * (longest / length) : vector;
}

template <class V>
V Moved(const V& current, const V& target, float largestStep) {
  float distance = glm::distance(current, target);
  // A negative step moves away from the target. At distance 0 there is no direction to move in, so
  // that test has to come first.
  if (distance == 0 || distance <= largestStep) return target;
  return current + (target - current) * (largestStep / distance);
}

}  // namespace

Vec2 Normalized(const Vec2& vector) { return NormalizedOrZero(vector); }
Vec3 Normalized(const Vec3& vector) { return NormalizedOrZero(vector); }
Vec2 ClampLength(const Vec2& vector, float longest) { return Shortened(vector, longest); }
Vec3 ClampLength(const Vec3& vector, float longest) { return Shortened(vector, longest); }

Vec3 ProjectOnPlane(const Vec3& vector, const Vec3& normal) {
  float squared = SquaredLength(normal);
  // Dividing by the squared length lets the normal have any length; a zero normal leaves the
  // vector as it is.
  return squared > 0 ? vector - normal * (glm::dot(vector, normal) / squared) : vector;
}

float Angle(const Vec3& from, const Vec3& to) {
  // Exact also near 0 and 180, where the cosine is flat.
  return std::atan2(glm::length(glm::cross(from, to)), glm::dot(from, to)) * kRadiansToDegrees;
}

float SignedAngle(const Vec3& from, const Vec3& to, const Vec3& axis) {
  float angle = Angle(from, to);
  // The cross product tells the side: from forward to right it points up, so about kUp the angle
  // is +90. A tie counts as positive.
  return glm::dot(axis, glm::cross(from, to)) < 0 ? -angle : angle;
}

Vec2 MoveTowards(const Vec2& current, const Vec2& target, float largestStep) {
  return Moved(current, target, largestStep);
}
Vec3 MoveTowards(const Vec3& current, const Vec3& target, float largestStep) {
  return Moved(current, target, largestStep);
}

Vec3 SmoothDamp(const Vec3& current, const Vec3& target, Vec3& velocity, float smoothTime,
                float delta, float largestSpeed) {
  if (delta <= 0) return current;
  smoothTime = std::max(0.0001f, smoothTime);
  float omega = 2 / smoothTime;
  float x = omega * delta;
  float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  // Limits the length rather than each axis, so a speed limit does not bend the path.
  Vec3 away = ClampLength(current - target, largestSpeed * smoothTime);
  Vec3 reached = current - away;
  Vec3 pull = (velocity + omega * away) * delta;
  velocity = (velocity - omega * pull) * decay;
  Vec3 next = reached + (away + pull) * decay;
  // Positive when next lies beyond the target as seen from current, the counterpart of the
  // comparison for plain numbers.
  if (glm::dot(target - current, next - target) > 0) {
    next = target;
    velocity = Vec3(0);
  }
  return next;
}

// ---- Rotations

Quat EulerDegrees(const Vec3& degrees) {
  return AngleAxis(degrees.y, kUp) * AngleAxis(degrees.x, kRight) * AngleAxis(degrees.z, kForward);
}

Vec3 ToEulerDegrees(const Quat& rotation) {
  glm::dmat3 m = glm::mat3_cast(glm::normalize(glm::dquat(rotation)));
  // The matrix holds sin and cos of z multiplied by cos x, so their hypotenuse is cos x without
  // its sign. x therefore ends between -90 and 90, and a turn built from (100, 0, 0) reads back as
  // (80, 180, 180).
  double cosX = std::hypot(m[0][1], m[1][1]);
  double x = std::atan2(-m[2][1], cosX), y, z = 0;
  if (cosX > 1e-5) {
    y = std::atan2(m[2][0], m[2][2]);
    z = std::atan2(m[0][1], m[1][1]);
  } else {
    // Looking straight up or down, y and z turn about the same axis.
    y = std::atan2(-m[0][2], m[0][0]);
  }
  // Values within 0.0001 of a full turn become 0; a tiny negative angle would otherwise become 360
  // when cast to float.
  auto read = [](double radians) {
    double degrees = glm::degrees(radians);
    if (degrees < 0) degrees += 360;
    return degrees > 359.9999 || degrees < 0.0001 ? 0.0f : static_cast<float>(degrees);
  };
  return {read(x), read(y), read(z)};
}

Quat AngleAxis(float degrees, const Vec3& axis) {
  Vec3 unit = Normalized(axis);
  if (unit == Vec3(0)) return Quat(1, 0, 0, 0);
  return glm::angleAxis(degrees * kDegreesToRadians, unit);
}

Quat LookRotation(const Vec3& forward, const Vec3& up) {
  Vec3 z = Normalized(forward);
  if (z == Vec3(0)) return Quat(1, 0, 0, 0);
  Vec3 x = Normalized(glm::cross(up, z));
  // Happens when up is parallel to forward or zero, so no sideways direction exists.
  if (x == Vec3(0)) return FromToRotation(kForward, z);
  // up only has to lean the right way; crossing z with x gives the exact perpendicular one.
  return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

Quat FromToRotation(const Vec3& from, const Vec3& to) {
  Vec3 a = Normalized(from), b = Normalized(to);
  if (a == Vec3(0) || b == Vec3(0)) return Quat(1, 0, 0, 0);
  float cosine = glm::dot(a, b);
  // Near -1 both 1 + cosine and the cross product vanish, which leaves nothing to normalize below.
  if (cosine < -0.999999f) {
    // Opposite directions: any perpendicular axis will do.
    Vec3 across = glm::cross(std::abs(a.x) < 0.9f ? kRight : kUp, a);
    return AngleAxis(180, across);
  }
  Vec3 axis = glm::cross(a, b);
  // Adding 1 to the cosine halves the angle without trigonometry: for 90 degrees (1, axis)
  // normalizes to 0.707 each, the sine and cosine of 45.
  return glm::normalize(Quat(1 + cosine, axis.x, axis.y, axis.z));
}

float Angle(const Quat& from, const Quat& to) {
  // q and -q are the same rotation, so the sign of w is dropped; that keeps the result at 180 or
  // less.
  Quat way = glm::conjugate(from) * to;
  return 2 * std::atan2(glm::length(Vec3(way.x, way.y, way.z)), std::abs(way.w)) *
         kRadiansToDegrees;
}

Quat Slerp(const Quat& from, const Quat& to, float share) {
  return glm::normalize(glm::slerp(from, to, Clamp01(share)));
}

Quat RotateTowards(const Quat& from, const Quat& to, float largestDegrees) {
  float angle = Angle(from, to);
  // The second test matters for a negative limit, which would otherwise divide by an angle of 0.
  if (angle <= largestDegrees || angle == 0) return to;
  return glm::normalize(glm::slerp(from, to, largestDegrees / angle));
}

// ---- Poses

Mat4 ToMatrix(const Vec3& position, const Quat& rotation, const Vec3& scale) {
  glm::mat3 turn = glm::mat3_cast(rotation);
  return Mat4(Vec4(turn[0] * scale.x, 0), Vec4(turn[1] * scale.y, 0), Vec4(turn[2] * scale.z, 0),
              Vec4(position, 1));
}

// The three results cannot express shear, so it is lost. Nor does a matrix tell which axis was
// mirrored: a negative y scale comes back as a negative x scale with another rotation.
void FromMatrix(const Mat4& matrix, Vec3& position, Quat& rotation, Vec3& scale) {
  position = Vec3(matrix[3]);
  Vec3 axes[3];
  for (int i = 0; i < 3; ++i) {
    axes[i] = Vec3(matrix[i]);
    scale[i] = glm::length(axes[i]);
    if (scale[i] > 0) axes[i] /= scale[i];
  }
  if (glm::dot(glm::cross(axes[0], axes[1]), axes[2]) < 0) {
    scale.x = -scale.x;
    axes[0] = -axes[0];
  }
  // A flattened axis still has its direction from the other two.
  if (scale.z == 0) axes[2] = glm::cross(axes[0], axes[1]);
  // Comes after z because it uses the z axis, which may just have been rebuilt. A flat x needs no
  // repair, as LookRotation takes only z and y.
  if (scale.y == 0) axes[1] = glm::cross(axes[2], axes[0]);
  rotation = LookRotation(axes[2], axes[1]);
}
