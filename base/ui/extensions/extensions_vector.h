#pragma once

#include <string_view>

#include "engine/core/maths.h"

// Angles are degrees. As a range, x is the lower end and y the upper one.
namespace ExtensionsVector2 {

Vec2 MultipliedBy(const Vec2& a, const Vec2& b);
Vec2 Rotate(const Vec2& v, float degrees);  // counter-clockwise
Vec2 RotateRadians(const Vec2& v, float radians);
float ToAngle(const Vec2& v);  // 0 at +y, 90 at +x, up to 360
Vec2 ProjectOnLine(const Vec2& v, const Vec2& line);

float RandomWithin(const Vec2& range);   // both ends included
int RandomIntWithin(const Vec2& range);  // ends rounded, halves to even; the upper one excluded
// Both ends count as inside and as outside.
bool InInside(const Vec2& range, float value);
bool IsOutside(const Vec2& range, float value);

Vec3 ToV3PlaneXY(const Vec2& v);
Vec3 ToV3PlaneXZ(const Vec2& v);
Vec3 ToV3PlaneYZ(const Vec2& v);
Vec2 Clamp(const Vec2& v, const Vec2& min, const Vec2& max);
Vec2 Abs(const Vec2& v);
Vec2 Inverse(const Vec2& v);  // points the other way
Vec2 Snap(const Vec2& v, float step);
bool IsZero(const Vec2& v, float epsilon);
std::string_view MaxAxis(const Vec2& v);  // "X" or "Y"; a tie gives "X"
std::string_view MinAxis(const Vec2& v);
bool Approximately(const Vec2& a, const Vec2& b, float tolerance);

}  // namespace ExtensionsVector2

namespace ExtensionsVector2Int {

int RandomWithin(const IVec2& range);  // the upper end excluded
bool Contains(const IVec2& range, int value);
int Clamp(const IVec2& range, int value);
bool IsOutside(const IVec2& range, int value);
int Length(const IVec2& range);
int Mid(const IVec2& range);
bool IsValid(const IVec2& range);
bool Approximately(const IVec2& a, const IVec2& b, float tolerance);
Vec2 ToVector2(const IVec2& v);
Vec3 ToV3PlaneXY(const IVec2& v);
Vec3 ToV3PlaneXZ(const IVec2& v);
Vec3 ToV3PlaneYZ(const IVec2& v);

}  // namespace ExtensionsVector2Int

namespace ExtensionsVector3 {

// Keeps the named components and sets the others to 0.
Vec3 XY(const Vec3& v);
Vec3 XZ(const Vec3& v);
Vec3 YZ(const Vec3& v);
Vec3 X(const Vec3& v);
Vec3 Y(const Vec3& v);
Vec3 Z(const Vec3& v);

float XZMagnitude(const Vec3& v);
Vec3 MultipliedBy(const Vec3& a, const Vec3& b);
IVec3 RoundToInt(const Vec3& v);  // ties to even
IVec3 FloorToInt(const Vec3& v);
IVec3 CeilToInt(const Vec3& v);
float InverseLerp(const Vec3& a, const Vec3& b, const Vec3& value);
Vec3 ProjectOnLine(const Vec3& v, const Vec3& line);

Quat QuaternionLookDirection(const Vec3& direction);  // no turn for a zero direction
Quat Quaternion(const Vec3& eulers);
Vec3 EulerAngles(const Vec3& direction);
Vec3 Direction(const Vec3& eulerAngles);

Vec3 Clamp(const Vec3& v, const Vec3& min, const Vec3& max);
bool IsInvalid(const Vec3& v);          // infinite or not a number
Vec3 RandomRangeAround(const Vec3& v);  // each part from -v to v
bool Approximately(const Vec3& a, const Vec3& b, float tolerance);

}  // namespace ExtensionsVector3
