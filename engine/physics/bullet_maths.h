/*
 * Converts vectors and quaternions between the engine's types and Bullet's, value by value.
 */
#pragma once

#include <LinearMath/btQuaternion.h>
#include <LinearMath/btVector3.h>

#include "engine/core/maths.h"

inline btVector3 ToBullet(const Vec3& value) { return {value.x, value.y, value.z}; }
inline btQuaternion ToBullet(const Quat& value) { return {value.x, value.y, value.z, value.w}; }
inline Vec3 FromBullet(const btVector3& value) { return {value.x(), value.y(), value.z()}; }
inline Quat FromBullet(const btQuaternion& value) {
  /* Quat takes w first, while btQuaternion takes it last. */
  return Quat(value.w(), value.x(), value.y(), value.z());
}
