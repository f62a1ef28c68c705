/*
 * Does arithmetic on vectors without keeping state, except that the random functions draw from the
 * shared Random::Global(). Many Vec2 and IVec2 functions take the vector as a range of numbers,
 * the others as a point. Shared work sits in a few places: both projections go through OnLine, the
 * three whole-number conversions through ToIVec3, and the IVec2 plane and distance functions
 * through their Vec2 counterparts.
 */
#include "base/ui/extensions/extensions_vector.h"

#include <cstdlib>

#include "engine/core/random.h"

namespace {

// Dividing by the squared length of line means it needn't be a unit vector, but it must not be
// zero. For v (3, 4) and line (2, 0) the factor is 6 / 4 = 1.5 and the result (3, 0).
template <class V>
V OnLine(const V& v, const V& line) {
  return line * (glm::dot(v, line) / glm::dot(line, line));
}

IVec3 ToIVec3(const Vec3& v) { return {ToInt(v.x), ToInt(v.y), ToInt(v.z)}; }

}  // namespace

namespace ExtensionsVector2 {

Vec2 MultipliedBy(const Vec2& a, const Vec2& b) { return a * b; }

Vec2 Rotate(const Vec2& v, float degrees) { return RotateRadians(v, degrees * kDegreesToRadians); }

Vec2 RotateRadians(const Vec2& v, float radians) {
  float cosine = std::cos(radians), sine = std::sin(radians);
  return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

float ToAngle(const Vec2& v) {
  // The swapped arguments measure from +y towards +x. For (-1, 0) this gives -90, which the next
  // line turns into 270.
  float angle = std::atan2(v.x, v.y) * kRadiansToDegrees;
  return angle < 0 ? angle + 360 : angle;
}

Vec2 ProjectOnLine(const Vec2& v, const Vec2& line) { return OnLine(v, line); }

float RandomWithin(const Vec2& range) { return Random::Global().Range(range.x, range.y); }

int RandomIntWithin(const Vec2& range) {
  return Random::Global().Range(ToInt(RoundToEven(range.x)), ToInt(RoundToEven(range.y)));
}

bool InInside(const Vec2& range, float value) { return range.x <= value && value <= range.y; }
// Not the negation of InInside: a value on an end passes both, and one that is not a number passes
// neither.
bool IsOutside(const Vec2& range, float value) { return value <= range.x || value >= range.y; }

Vec3 ToV3PlaneXY(const Vec2& v) { return {v.x, v.y, 0}; }
Vec3 ToV3PlaneXZ(const Vec2& v) { return {v.x, 0, v.y}; }
Vec3 ToV3PlaneYZ(const Vec2& v) { return {0, v.x, v.y}; }

// The lower bound is tested first, so with min above max the result depends on the value: for min
// 10 and max 0, 5 gives 10 and 12 gives 0.
Vec2 Clamp(const Vec2& v, const Vec2& min, const Vec2& max) {
  auto clamp = [](float value, float low, float high) {
    return value < low ? low : value > high ? high : value;
  };
  return {clamp(v.x, min.x, max.x), clamp(v.y, min.y, max.y)};
}

Vec2 Abs(const Vec2& v) { return glm::abs(v); }
Vec2 Inverse(const Vec2& v) { return -v; }

// The step must not be 0. With step 0.5, 1.25 is 2.5 steps, which rounds to the even 2 and gives
// 1.
Vec2 Snap(const Vec2& v, float step) {
  return {RoundToEven(v.x / step) * step, RoundToEven(v.y / step) * step};
}

// The comparison is strict, so epsilon 0 rejects even the zero vector, while Approximately with
// tolerance 0 accepts equal vectors.
bool IsZero(const Vec2& v, float epsilon) { return SquaredLength(v) < epsilon * epsilon; }

std::string_view MaxAxis(const Vec2& v) { return std::abs(v.x) >= std::abs(v.y) ? "X" : "Y"; }
std::string_view MinAxis(const Vec2& v) { return std::abs(v.x) <= std::abs(v.y) ? "X" : "Y"; }

bool Approximately(const Vec2& a, const Vec2& b, float tolerance) {
  return SquaredLength(a - b) <= tolerance * tolerance;
}

}  // namespace ExtensionsVector2

namespace ExtensionsVector2Int {

int RandomWithin(const IVec2& range) { return Random::Global().Range(range.x, range.y); }
bool Contains(const IVec2& range, int value) { return range.x <= value && value <= range.y; }

int Clamp(const IVec2& range, int value) {
  return value < range.x ? range.x : value < range.y ? value : range.y;
}

bool IsOutside(const IVec2& range, int value) { return !Contains(range, value); }
int Length(const IVec2& range) { return std::abs(range.y - range.x); }
int Mid(const IVec2& range) { return (range.x + range.y) / 2; }
bool IsValid(const IVec2& range) { return range.y >= range.x; }

bool Approximately(const IVec2& a, const IVec2& b, float tolerance) {
  return ExtensionsVector2::Approximately(ToVector2(a), ToVector2(b), tolerance);
}

Vec2 ToVector2(const IVec2& v) { return Vec2(v); }
Vec3 ToV3PlaneXY(const IVec2& v) { return ExtensionsVector2::ToV3PlaneXY(Vec2(v)); }
Vec3 ToV3PlaneXZ(const IVec2& v) { return ExtensionsVector2::ToV3PlaneXZ(Vec2(v)); }
Vec3 ToV3PlaneYZ(const IVec2& v) { return ExtensionsVector2::ToV3PlaneYZ(Vec2(v)); }

}  // namespace ExtensionsVector2Int

namespace ExtensionsVector3 {

Vec3 XY(const Vec3& v) { return {v.x, v.y, 0}; }
Vec3 XZ(const Vec3& v) { return {v.x, 0, v.z}; }
Vec3 YZ(const Vec3& v) { return {0, v.y, v.z}; }
Vec3 X(const Vec3& v) { return {v.x, 0, 0}; }
Vec3 Y(const Vec3& v) { return {0, v.y, 0}; }
Vec3 Z(const Vec3& v) { return {0, 0, v.z}; }

float XZMagnitude(const Vec3& v) { return std::sqrt(v.x * v.x + v.z * v.z); }
Vec3 MultipliedBy(const Vec3& a, const Vec3& b) { return a * b; }
IVec3 RoundToInt(const Vec3& v) { return ToIVec3(glm::roundEven(v)); }
IVec3 FloorToInt(const Vec3& v) { return ToIVec3(glm::floor(v)); }
IVec3 CeilToInt(const Vec3& v) { return ToIVec3(glm::ceil(v)); }

// Projects value on the line from a to b, so a sideways offset has no effect, and then limits the
// result to 0 to 1.
float InverseLerp(const Vec3& a, const Vec3& b, const Vec3& value) {
  return Clamp01(glm::dot(value - a, b - a) / glm::dot(b - a, b - a));
}

Vec3 ProjectOnLine(const Vec3& v, const Vec3& line) { return OnLine(v, line); }

Quat QuaternionLookDirection(const Vec3& direction) {
  // A direction this short has no heading to turn to, so it gets the identity rotation.
  return NearlyEqual(direction, Vec3(0)) ? Quat(1, 0, 0, 0) : LookRotation(direction);
}

Quat Quaternion(const Vec3& eulers) { return EulerDegrees(eulers); }
Vec3 EulerAngles(const Vec3& direction) {
  return ToEulerDegrees(QuaternionLookDirection(direction));
}
Vec3 Direction(const Vec3& eulerAngles) { return EulerDegrees(eulerAngles) * kForward; }

Vec3 Clamp(const Vec3& v, const Vec3& min, const Vec3& max) {
  // The lower bound is applied last and wins when min is above max.
  return glm::max(glm::min(v, max), min);
}

bool IsInvalid(const Vec3& v) {
  return !std::isfinite(v.x) || !std::isfinite(v.y) || !std::isfinite(v.z);
}

Vec3 RandomRangeAround(const Vec3& v) {
  Random& random = Random::Global();
  float x = random.Range(-v.x, v.x), y = random.Range(-v.y, v.y), z = random.Range(-v.z, v.z);
  return {x, y, z};
}

bool Approximately(const Vec3& a, const Vec3& b, float tolerance) {
  return SquaredLength(a - b) <= tolerance * tolerance;
}

}  // namespace ExtensionsVector3
