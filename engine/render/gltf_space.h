#pragma once

#include "engine/core/maths.h"

// glTF files have x to the left of what looks along z; the game has it to the right. So x is
// mirrored on the way in, and triangles change their winding.
namespace GltfSpace {

inline Vec3 Point(const Vec3& point) { return {-point.x, point.y, point.z}; }
inline Quat Rotation(const Quat& rotation) {
  return {rotation.w, rotation.x, -rotation.y, -rotation.z};
}
inline Mat4 Matrix(Mat4 matrix) {
  for (int i = 0; i < 4; ++i) {
    matrix[i].x = -matrix[i].x;
    matrix[0][i] = -matrix[0][i];
  }
  return matrix;
}

}  // namespace GltfSpace
