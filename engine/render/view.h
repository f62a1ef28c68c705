#pragma once

#include <array>

#include "engine/core/maths.h"

// The box around a box that a matrix has moved.
Bounds Moved(const Bounds& bounds, const Mat4& matrix);

// The point of view from which a picture is taken.
struct View {
  Mat4 view{1.0f}, projection{1.0f}, viewProjection{1.0f};
  Vec3 position{0, 0, 0}, right = kRight, up = kUp, forward = kForward;
  float fieldOfView = 60;      // 0 when orthographic
  std::array<Vec4, 6> planes;  // a point is inside when all are above 0
  int planeCount = 6;
  const View* inner = nullptr;  // a finer view of a part; what lies wholly in it is left out here

  void Finish();  // the rest, from view and projection
  bool Sees(const Vec3& center, const Vec3& extents) const {
    for (int i = 0; i < planeCount; ++i) {
      const Vec4& plane = planes[static_cast<size_t>(i)];
      if (plane.x * center.x + plane.y * center.y + plane.z * center.z + plane.w +
              std::abs(plane.x) * extents.x + std::abs(plane.y) * extents.y +
              std::abs(plane.z) * extents.z <
          0)
        return false;
    }
    return !inner || !inner->Surrounds(center, extents);
  }
  bool Surrounds(const Vec3& center, const Vec3& extents) const;  // near and far do not count
};
