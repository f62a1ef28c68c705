/*
 * Tests the triangle helpers on one right triangle with legs of 1 in the plane z = 0, whose
 * weights are easy to work out by hand. It covers points just within and just beyond the
 * tolerance, corners on one line and broken index lists.
 */
#include "base/ui/utils/mesh_paint_math.h"

#include <gtest/gtest.h>

using namespace Parlex::Utilities::Paint;

namespace {

const Vec3 a{0, 0, 0}, b{1, 0, 0}, c{0, 1, 0};

TEST(MeshPaintMath, WhereAPointLies) {
  EXPECT_TRUE(MeshPaintMath::IsPointInTriangle(a, a, b, c));
  EXPECT_TRUE(MeshPaintMath::IsPointOnTriangleEdge(a, a, b, c));
  // The weight of c is -0.00005 here, within the tolerance of 0.0001; the next point has -0.001.
  EXPECT_TRUE(MeshPaintMath::IsPointInTriangle({0.5f, -0.00005f, 0}, a, b, c));
  EXPECT_FALSE(MeshPaintMath::IsPointInTriangle({0.5f, -0.001f, 0}, a, b, c));
  EXPECT_FALSE(MeshPaintMath::IsPointOnTriangleEdge({0.2f, 0.2f, 0}, a, b, c));
  EXPECT_TRUE(MeshPaintMath::IsPointOnPlane({9, 9, 0}, a, b, c));
  EXPECT_FALSE(MeshPaintMath::IsPointOnPlane({0, 0, 0.001f}, a, b, c));
  // Corners on one line: every point lies on "the plane", none inside.
  EXPECT_TRUE(MeshPaintMath::IsPointOnPlane({3, 4, 5}, a, b, b * 2.0f));
  EXPECT_FALSE(MeshPaintMath::IsPointInTriangle(a, a, b, b * 2.0f));
  EXPECT_FALSE(MeshPaintMath::IsPointOnEdge(a, a, a));
}

TEST(MeshPaintMath, TextureCoordinates) {
  Vec2 uv1{0, 0}, uv2{1, 0.5f}, uv3{0.5f, 1};
  EXPECT_EQ(MeshPaintMath::CalculateUV(b, a, uv1, b, uv2, c, uv3), uv2);
  // Each corner weighs a third: (0 + 1 + 0.5) / 3 = 0.5 on both axes.
  Vec2 middle = MeshPaintMath::CalculateUV((a + b + c) / 3.0f, a, uv1, b, uv2, c, uv3);
  EXPECT_TRUE(NearlyEqual(middle, Vec2(0.5f)));
}

TEST(MeshPaintMath, NearestTriangle) {
  std::vector<Vec3> vertices{a, b, c, {10, 0, 0}, {11, 0, 0}, {10, 1, 0}};
  Vec3 t1, t2, t3;
  // The second triangle names the missing vertex 99 and is skipped, the last two indices form no
  // triangle, and {3, 4, 5} is nearer than {0, 1, 2}.
  MeshPaintMath::GetNearestTriangle({9, 0, 0}, vertices, {0, 1, 2, 3, 99, 5, 3, 4, 5, 3, 4}, t1, t2,
                                    t3);
  EXPECT_EQ(t1, vertices[3]);
  EXPECT_EQ(t3, vertices[5]);
  MeshPaintMath::GetNearestTriangle({9, 0, 0}, vertices, {3, 4}, t1, t2, t3);
  // Without a triangle the earlier result is overwritten with zeros.
  EXPECT_EQ(t1, Vec3(0));
}

}  // namespace
