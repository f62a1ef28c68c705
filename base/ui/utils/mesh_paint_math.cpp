/*
 * Answers where a point lies relative to a triangle and which texture coordinate belongs to it.
 * WeightsAt() is the core: it expresses the point by the three corners, and both the inside test
 * and CalculateUV() use its weights. The plane and edge tests measure distances instead. Nothing
 * is kept between calls.
 */
#include "base/ui/utils/mesh_paint_math.h"

#include <utility>

namespace Parlex::Utilities::Paint::MeshPaintMath {
namespace {

constexpr float kTolerance = 0.0001f;

// How much each corner counts at a point, which is projected onto the triangle's plane.
struct Weights {
  // The squared length of the cross product of two edges, so 1 for a right triangle with legs of
  // 1.
  float area;  // near 0: the corners lie on one line
  float u, v, w;
};

// Solves q = v * e1 + w * e2 by dot products. For the corners (0,0), (1,0), (0,1) and the point
// (0.2, 0.3), v is 0.2, w is 0.3 and u the remaining 0.5.
Weights WeightsAt(const Vec3& p, const Vec3& t1, const Vec3& t2, const Vec3& t3) {
  Vec3 e1 = t2 - t1, e2 = t3 - t1, q = p - t1;
  float d11 = glm::dot(e1, e1), d22 = glm::dot(e2, e2), d12 = glm::dot(e1, e2);
  float dq1 = glm::dot(q, e1), dq2 = glm::dot(q, e2);
  float area = d11 * d22 - d12 * d12;
  float v = (d22 * dq1 - d12 * dq2) / area;
  float w = (d11 * dq2 - d12 * dq1) / area;
  return {area, 1 - v - w, v, w};
}

}  // namespace

bool IsPointOnPlane(const Vec3& p, const Vec3& t1, const Vec3& t2, const Vec3& t3) {
  Vec3 normal = Normalized(glm::cross(t2 - t1, t3 - t1));
  return std::abs(glm::dot(normal, p - t1)) < kTolerance;
}

// Says nothing about the distance from the plane, so pair it with IsPointOnPlane(). The tolerance
// applies to the weights, which are shares, not lengths.
bool IsPointInTriangle(const Vec3& p, const Vec3& t1, const Vec3& t2, const Vec3& t3) {
  Weights at = WeightsAt(p, t1, t2, t3);
  return std::abs(at.area) >= kTolerance && at.u >= -kTolerance && at.v >= -kTolerance &&
         at.w >= -kTolerance;
}

bool IsPointOnEdge(const Vec3& p, const Vec3& a, const Vec3& b) {
  Vec3 edge = b - a;
  float length = SquaredLength(edge);
  if (length == 0) return false;
  float share = glm::dot(p - a, edge) / length;
  if (share < 0 || share > 1) return false;
  // Compares squared lengths, so the limit is a distance of about 0.0001.
  return SquaredLength(p - (a + edge * share)) < 9.999999e-9f;
}

bool IsPointOnTriangleEdge(const Vec3& p, const Vec3& t1, const Vec3& t2, const Vec3& t3) {
  return IsPointOnEdge(p, t1, t2) || IsPointOnEdge(p, t2, t3) || IsPointOnEdge(p, t3, t1);
}

// The corners must not lie on one line, since the weights are divided by the area. Outside the
// triangle the coordinates are extrapolated.
Vec2 CalculateUV(const Vec3& p, const Vec3& t1, const Vec2& uv1, const Vec3& t2, const Vec2& uv2,
                 const Vec3& t3, const Vec2& uv3) {
  Weights at = WeightsAt(p, t1, t2, t3);
  return at.u * uv1 + at.v * uv2 + at.w * uv3;
}

// A point 10 away from the center ends up 8.5 away, which can still be outside.
Vec3 ClampPointToTriangle(const Vec3& p, const Vec3& t1, const Vec3& t2, const Vec3& t3) {
  Vec3 center = (t1 + t2 + t3) / 3.0f;
  return center + (p - center) * 0.85f;
}

void GetNearestTriangle(const Vec3& p, const std::vector<Vec3>& vertices,
                        const std::vector<int>& triangles, Vec3& t1, Vec3& t2, Vec3& t3) {
  // The corners stay zero if no triangle qualifies.
  t1 = t2 = t3 = Vec3(0);
  float best = std::numeric_limits<float>::max();
  // The check for negative numbers is needed, because cmp_less compares true values and -1 is less
  // than any size.
  auto isVertex = [&](int index) { return index >= 0 && std::cmp_less(index, vertices.size()); };
  // Adding to i, not subtracting from the size, avoids wrapping below zero on a short list. One or
  // two leftover indices are ignored.
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const int* corner = &triangles[i];
    if (!isVertex(corner[0]) || !isVertex(corner[1]) || !isVertex(corner[2])) continue;
    const Vec3 &a = vertices[corner[0]], &b = vertices[corner[1]], &c = vertices[corner[2]];
    float distance = SquaredLength(p - (a + b + c) / 3.0f);
    if (!(distance < best)) continue;  // also a distance that is no number
    best = distance;
    t1 = a;
    t2 = b;
    t3 = c;
  }
}

}  // namespace Parlex::Utilities::Paint::MeshPaintMath
