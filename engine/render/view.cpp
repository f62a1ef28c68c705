/*
 * Derives from a camera's matrices what culling needs, and moves boxes between spaces. Finish must
 * run again after view or projection changes, as the planes that Sees and Surrounds test come from
 * it.
 */
#include "engine/render/view.h"

#include <algorithm>

Bounds Moved(const Bounds& bounds, const Mat4& matrix) {
  // Absolute values let every axis only widen the box: a quarter turn about z makes extents (1, 2,
  // 3) into (2, 1, 3).
  Vec3 extents = glm::abs(Vec3(matrix[0])) * bounds.extents.x +
                 glm::abs(Vec3(matrix[1])) * bounds.extents.y +
                 glm::abs(Vec3(matrix[2])) * bounds.extents.z;
  return {Vec3(matrix * Vec4(bounds.center, 1)), extents};
}

void View::Finish() {
  viewProjection = projection * view;
  Mat4 place = glm::inverse(view);
  position = Vec3(place[3]);
  right = Normalized(Vec3(place[0]));
  up = Normalized(Vec3(place[1]));
  forward = Normalized(Vec3(place[2]));
  Mat4 across = glm::transpose(viewProjection);
  for (size_t i = 0; i < 3; ++i) {
    planes[i * 2] = across[3] - across[static_cast<int>(i)];
    planes[i * 2 + 1] = across[3] + across[static_cast<int>(i)];  // the nearest plane comes last
  }
}

bool View::Surrounds(const Vec3& center, const Vec3& extents) const {
  // The planes are not normalized, so this counts in clip space, where an orthographic picture is
  // 2 wide.
  constexpr float kMargin = 0.05f;  // where shadows are read beyond their own place
  return std::all_of(planes.begin(), planes.begin() + 4, [&](const Vec4& plane) {
    return glm::dot(Vec3(plane), center) + plane.w - glm::dot(glm::abs(Vec3(plane)), extents) >
           kMargin;
  });
}
