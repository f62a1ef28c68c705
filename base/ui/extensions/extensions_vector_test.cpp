/*
 * Pins down the edge cases of the vector helpers: angles that wrap, range ends, ties, halves and
 * bounds in the wrong order. Results that go through trigonometry are compared with a tolerance,
 * the others mostly for equality.
 */
#include "base/ui/extensions/extensions_vector.h"

#include <gtest/gtest.h>

#include <limits>
#include <set>

namespace {

TEST(ExtensionsVector2, Angles) {
  EXPECT_FLOAT_EQ(ExtensionsVector2::ToAngle({1, 0}), 90);
  EXPECT_FLOAT_EQ(ExtensionsVector2::ToAngle({0, -1}), 180);
  EXPECT_FLOAT_EQ(ExtensionsVector2::ToAngle({-1, 0}), 270);
  EXPECT_TRUE(NearlyEqual(ExtensionsVector2::Rotate({1, 0}, 90), Vec2(0, 1)));
}

TEST(ExtensionsVector2, Ranges) {
  Vec2 range{2, 5};
  EXPECT_TRUE(ExtensionsVector2::InInside(range, 2));
  EXPECT_TRUE(ExtensionsVector2::IsOutside(range, 2));
  EXPECT_TRUE(ExtensionsVector2Int::Contains({2, 5}, 5));
  EXPECT_FALSE(ExtensionsVector2Int::IsOutside({2, 5}, 5));
  // The sum -3 is halved towards zero; rounding down would give -2.
  EXPECT_EQ(ExtensionsVector2Int::Mid({-3, 0}), -1);
  EXPECT_EQ(ExtensionsVector2Int::Clamp({2, 5}, 9), 5);
  std::set<int> drawn;
  // The ends round to 2 and 4 and the upper one is excluded, so a hundred draws should yield both
  // 2 and 3 and nothing else.
  for (int i = 0; i < 100; ++i) drawn.insert(ExtensionsVector2::RandomIntWithin({1.5f, 4.5f}));
  EXPECT_EQ(drawn, (std::set<int>{2, 3}));
}

TEST(ExtensionsVector2, Parts) {
  EXPECT_EQ(ExtensionsVector2::MaxAxis({-3, 3}), "X");
  EXPECT_EQ(ExtensionsVector2::MinAxis({-3, 2}), "Y");
  EXPECT_EQ(ExtensionsVector2::Snap({1.25f, -0.75f}, 0.5f), Vec2(1, -1));
  EXPECT_EQ(ExtensionsVector2::ToV3PlaneXZ({1, 2}), Vec3(1, 0, 2));
}

TEST(ExtensionsVector3, RoundingAndDirections) {
  EXPECT_EQ(ExtensionsVector3::RoundToInt({0.5f, 1.5f, -0.5f}), IVec3(0, 2, 0));
  // 1e20 doesn't fit in an int and is held at the largest one.
  EXPECT_EQ(ExtensionsVector3::FloorToInt({-0.5f, 1.5f, 1e20f}), IVec3(-1, 1, INT32_MAX));
  EXPECT_EQ(ExtensionsVector3::Clamp(Vec3(5), Vec3(10), Vec3(0)), Vec3(10));
  // Short enough to count as zero.
  EXPECT_EQ(ExtensionsVector3::QuaternionLookDirection(Vec3(1e-6f)), Quat(1, 0, 0, 0));
  EXPECT_TRUE(NearlyEqual(ExtensionsVector3::EulerAngles({-1, 0, 0}), Vec3(0, 270, 0)));
  EXPECT_TRUE(NearlyEqual(ExtensionsVector3::Direction({0, 90, 0}), kRight));
  EXPECT_TRUE(ExtensionsVector3::IsInvalid({0, std::numeric_limits<float>::infinity(), 0}));
  EXPECT_EQ(ExtensionsVector3::InverseLerp(Vec3(0), Vec3(0, 4, 0), Vec3(7, 1, 7)), 0.25f);
}

}  // namespace
