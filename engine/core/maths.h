#pragma once

// Vectors start at zero and rotations at "not turned".
#if defined(GLM_VERSION) && !defined(GLM_FORCE_CTOR_INIT)
#error "include engine/core/maths.h before any GLM header"
#endif
#ifndef GLM_FORCE_CTOR_INIT
#define GLM_FORCE_CTOR_INIT
#endif
#include <cmath>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using IVec2 = glm::ivec2;
using IVec3 = glm::ivec3;
using Quat = glm::quat;  // Quat(w, x, y, z)
using Mat4 = glm::mat4;  // Mat4[column][row]

constexpr float kPi = 3.14159265358979f;
constexpr float kDegreesToRadians = kPi / 180;
constexpr float kRadiansToDegrees = 180 / kPi;

// x right, y up, z forward.
constexpr Vec3 kRight{1, 0, 0}, kUp{0, 1, 0}, kForward{0, 0, 1};

struct Color {
  float r = 0, g = 0, b = 0, a = 1;

  static const Color White, Black, Clear, Gray, Red, Green, Blue, Yellow, Cyan, Magenta;

  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

  // "#RRGGBB", and "#RRGGBBAA" when not opaque.
  std::string ToHex() const;
  static std::optional<Color> FromHex(std::string_view text);  // the # may be missing

  bool operator==(const Color&) const = default;  // exact, see NearlyEqual
};
inline constexpr Color Color::White{1, 1, 1, 1}, Color::Black{0, 0, 0, 1}, Color::Clear{0, 0, 0, 0},
    Color::Gray{0.5f, 0.5f, 0.5f, 1}, Color::Red{1, 0, 0, 1}, Color::Green{0, 1, 0, 1},
    Color::Blue{0, 0, 1, 1}, Color::Yellow{1, 1, 0, 1}, Color::Cyan{0, 1, 1, 1},
    Color::Magenta{1, 0, 1, 1};

constexpr Color operator+(Color a, Color b) { return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a}; }
constexpr Color operator-(Color a, Color b) { return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a}; }
constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
constexpr Color operator*(Color a, float f) { return {a.r * f, a.g * f, a.b * f, a.a * f}; }
constexpr Color operator*(float f, Color a) { return a * f; }

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  static constexpr Rect FromMinMax(Vec2 min, Vec2 max) {
    return {min.x, min.y, max.x - min.x, max.y - min.y};
  }
  Vec2 Min() const { return {x, y}; }
  Vec2 Max() const { return {x + width, y + height}; }
  Vec2 Size() const { return {width, height}; }
  Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  // The lower edges belong to it, the upper ones do not.
  bool Contains(Vec2 point) const {
    return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
  }
  bool Overlaps(const Rect& other) const {
    return other.x < x + width && x < other.x + other.width && other.y < y + height &&
           y < other.y + other.height;
  }
  bool operator==(const Rect&) const = default;
};

// A box along the axes. The extents are half its size.
struct Bounds {
  Vec3 center{0, 0, 0}, extents{0, 0, 0};

  static Bounds FromMinMax(const Vec3& min, const Vec3& max) {
    return {(min + max) * 0.5f, (max - min) * 0.5f};
  }
  Vec3 Min() const { return center - extents; }
  Vec3 Max() const { return center + extents; }
  Vec3 Size() const { return extents * 2.0f; }
  void Encapsulate(const Vec3& point);
  void Encapsulate(const Bounds& other);
  bool Contains(const Vec3& point) const;
  Vec3 ClosestPoint(const Vec3& point) const;  // a point inside is returned as it is
  bool operator==(const Bounds&) const = default;
};

// ---- Numbers

inline bool IsFinite(float value) { return std::isfinite(value); }
inline bool IsFinite(const Vec2& value) { return IsFinite(value.x) && IsFinite(value.y); }
inline bool IsFinite(const Vec3& value) {
  return IsFinite(value.x) && IsFinite(value.y) && IsFinite(value.z);
}
inline bool IsFinite(const Quat& value) {
  return IsFinite(Vec3(value.x, value.y, value.z)) && IsFinite(value.w);
}

inline float Clamp01(float value) { return value < 0 ? 0.0f : value > 1 ? 1.0f : value; }

// For numbers, vectors and colours.
template <class T>
T LerpUnclamped(const T& from, const T& to, float share) {
  static_assert(!std::is_integral_v<T>, "whole numbers have nothing in between");
  return from + (to - from) * share;
}
template <class T>
T Lerp(const T& from, const T& to, float share) {
  return LerpUnclamped(from, to, Clamp01(share));
}
float InverseLerp(float from, float to, float value);  // 0 to 1
float SmoothStep(float from, float to, float share);
float Repeat(float value, float length);    // 0 up to the length, also below 0
float PingPong(float value, float length);  // to the length and back
float RoundToEven(float value);             // 0.5 gives 0, 1.5 gives 2
double RoundToEven(double value);
int ToInt(double value);  // cut towards 0; what does not fit gives the nearest end, NaN gives 0

float MoveTowards(float current, float target, float largestStep);
// Follows a target like a spring that never overshoots. Keep the velocity between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float delta,
                 float largestSpeed = std::numeric_limits<float>::infinity());

// Angles in degrees; the shorter way round.
float DeltaAngle(float from, float to);  // -180 to 180
float LerpAngle(float from, float to, float share);

// ---- Vectors

// So close that the difference is only rounding.
inline bool NearlyEqual(const Vec2& a, const Vec2& b) { return glm::dot(a - b, a - b) < 1e-10f; }
inline bool NearlyEqual(const Vec3& a, const Vec3& b) { return glm::dot(a - b, a - b) < 1e-10f; }
inline bool NearlyEqual(const Vec4& a, const Vec4& b) { return glm::dot(a - b, a - b) < 1e-10f; }
inline bool NearlyEqual(const Color& a, const Color& b) {
  return NearlyEqual(Vec4(a.r, a.g, a.b, a.a), Vec4(b.r, b.g, b.b, b.a));
}

// Length 1, or zero for a vector that is too short to have a direction.
Vec2 Normalized(const Vec2& vector);
Vec3 Normalized(const Vec3& vector);

inline float SquaredLength(const Vec2& vector) { return glm::dot(vector, vector); }
inline float SquaredLength(const Vec3& vector) { return glm::dot(vector, vector); }
Vec2 ClampLength(const Vec2& vector, float longest);
Vec3 ClampLength(const Vec3& vector, float longest);
Vec3 ProjectOnPlane(const Vec3& vector, const Vec3& normal);
float Angle(const Vec3& from, const Vec3& to);  // degrees, 0 to 180
float SignedAngle(const Vec3& from, const Vec3& to, const Vec3& axis);

Vec2 MoveTowards(const Vec2& current, const Vec2& target, float largestStep);
Vec3 MoveTowards(const Vec3& current, const Vec3& target, float largestStep);
Vec3 SmoothDamp(const Vec3& current, const Vec3& target, Vec3& velocity, float smoothTime,
                float delta, float largestSpeed = std::numeric_limits<float>::infinity());

// ---- Rotations

Quat EulerDegrees(const Vec3& degrees);     // applied z, then x, then y
Vec3 ToEulerDegrees(const Quat& rotation);  // each from 0 up to 360
Quat AngleAxis(float degrees, const Vec3& axis);
Quat LookRotation(const Vec3& forward, const Vec3& up = kUp);  // z looks forward
Quat FromToRotation(const Vec3& from, const Vec3& to);
float Angle(const Quat& from, const Quat& to);              // degrees, 0 to 180
Quat Slerp(const Quat& from, const Quat& to, float share);  // share 0 to 1, the shorter way
Quat RotateTowards(const Quat& from, const Quat& to, float largestDegrees);

// ---- Poses

Mat4 ToMatrix(const Vec3& position, const Quat& rotation, const Vec3& scale);
// A mirrored matrix gives a negative x scale.
void FromMatrix(const Mat4& matrix, Vec3& position, Quat& rotation, Vec3& scale);
