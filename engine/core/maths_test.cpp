/*
 * Checks the maths helpers together with Curve, Random and NewGuid. Hand-worked cases pin down
 * conventions such as axis directions and the order of turns, while loops over random input test
 * that conversions undo each other. The generators have fixed seeds, so a failure in those loops
 * repeats on the next run. Exact comparisons are used where the result is returned or computed
 * without rounding, tolerances elsewhere.
 */
#include "engine/core/maths.h"

#include <gtest/gtest.h>

#include "engine/core/curve.h"
#include "engine/core/random.h"

namespace {

void ExpectNear(const Vec3& a, const Vec3& b, float tolerance = 1e-4f) {
  EXPECT_LT(glm::distance(a, b), tolerance)
      << a.x << " " << a.y << " " << a.z << " / " << b.x << " " << b.y << " " << b.z;
}

TEST(Maths, AnglesAreAppliedZThenXThenY) {
  ExpectNear(EulerDegrees({0, 90, 0}) * kForward, kRight);
  ExpectNear(EulerDegrees({90, 0, 0}) * kForward, -kUp);
  ExpectNear(EulerDegrees({0, 0, 90}) * kRight, kUp);
  // Tells the order apart: x first takes up to forward, then y takes forward to right. The other
  // way round would end at forward.
  ExpectNear(EulerDegrees({90, 90, 0}) * kUp, kRight);

  Random random(7);
  for (int i = 0; i < 1000; ++i) {
    // x stays short of 90 degrees, since at the pole y and z merge and beyond it the same rotation
    // reads back as other angles.
    Vec3 degrees{random.Range(-89.0f, 89.0f), random.Range(0.0f, 360.0f),
                 random.Range(0.0f, 360.0f)};
    Vec3 read = ToEulerDegrees(EulerDegrees(degrees));
    for (int axis = 0; axis < 3; ++axis) {
      // Compared as angles because -89 reads back as 271.
      EXPECT_NEAR(DeltaAngle(read[axis], degrees[axis]), 0, 0.01f);
      EXPECT_GE(read[axis], 0);
      EXPECT_LT(read[axis], 360);
    }
  }
  // Straight up and down the split between y and z is free, the rotation is not.
  for (float x : {90.0f, 270.0f}) {
    Quat rotation = EulerDegrees({x, 30, 50});
    EXPECT_LT(Angle(EulerDegrees(ToEulerDegrees(rotation)), rotation), 0.05f);
  }
}

TEST(Maths, Rotations) {
  Random random(3);
  for (int i = 0; i < 200; ++i) {
    Vec3 from = random.OnUnitSphere(), to = random.OnUnitSphere();
    ExpectNear(LookRotation(to) * kForward, to);
    // Looking anywhere must not turn the view upside down.
    EXPECT_GE((LookRotation(to) * kUp).y, -1e-5f);
    ExpectNear(FromToRotation(from, to) * from, to);
  }
  ExpectNear(LookRotation(kUp) * kForward, kUp);
  ExpectNear(FromToRotation(kForward, -kForward) * kForward, -kForward);
  EXPECT_EQ(LookRotation(Vec3(0)), Quat(1, 0, 0, 0));

  Quat half = AngleAxis(90, kUp);
  // 30 of the 90 degrees are used up, 60 remain.
  EXPECT_NEAR(Angle(RotateTowards(Quat(1, 0, 0, 0), half, 30), half), 60, 1e-3f);
  EXPECT_EQ(RotateTowards(Quat(1, 0, 0, 0), half, 100), half);
  // half and -half are the same rotation, so the way between them must have no length.
  EXPECT_NEAR(Angle(Slerp(half, -half, 0.5f), half), 0, 1e-3f);
}

TEST(Maths, MatrixAndBack) {
  // Only x is negative here because a mirror always reads back on x. The last two scales flatten z
  // and y, one for each axis FromMatrix rebuilds.
  for (Vec3 scale : {Vec3(1, 2, 3), Vec3(-2, 1, 0.5f), Vec3(1, 1, 0), Vec3(2, 0, 1)}) {
    Quat rotation = EulerDegrees({20, 130, 250}), readRotation;
    Vec3 readPosition, readScale;
    FromMatrix(ToMatrix({4, 5, 6}, rotation, scale), readPosition, readRotation, readScale);
    ExpectNear(readPosition, {4, 5, 6});
    ExpectNear(readScale, scale);
    EXPECT_LT(Angle(readRotation, rotation), 0.05f);
  }
}

TEST(Maths, Numbers) {
  EXPECT_EQ(Repeat(-1, 360), 359);
  EXPECT_EQ(PingPong(7, 5), 3);
  EXPECT_EQ(DeltaAngle(350, 10), 20);
  EXPECT_EQ(DeltaAngle(10, 350), -20);
  EXPECT_EQ(RoundToEven(2.5f), 2);
  EXPECT_EQ(RoundToEven(3.5), 4);
  // A length of 1e-5 is not above the limit and counts as no direction.
  EXPECT_EQ(Normalized(Vec3(1e-5f, 0, 0)), Vec3(0));
  EXPECT_EQ(MoveTowards(Vec3(0), Vec3(0), 0), Vec3(0));
  // The limit is a squared distance of 1e-10: 0.000009 squared is 8.1e-11, while 0.00002 squared
  // is 4e-10.
  EXPECT_TRUE(NearlyEqual(Vec3(1, 0, 0), Vec3(1.000009f, 0, 0)));
  EXPECT_FALSE(NearlyEqual(Vec3(1, 0, 0), Vec3(1.00002f, 0, 0)));
}

TEST(Maths, SmoothDampArrivesWithoutOvershooting) {
  float value = 0, velocity = 0, last = 0;
  Vec3 point(0), pointVelocity(0);
  for (int frame = 0; frame < 120; ++frame) {
    value = SmoothDamp(value, 10, velocity, 0.3f, 1 / 60.0f);
    point = SmoothDamp(point, {10, 0, 0}, pointVelocity, 0.3f, 1 / 60.0f);
    EXPECT_GE(value, last);
    EXPECT_LE(value, 10);
    // The point moves along x only, so the vector version must agree with the plain one.
    EXPECT_NEAR(point.x, value, 1e-3f);
    last = value;
    // Frame 17 is the 18th step, and 18 / 60 is the smooth time of 0.3. An exact spring would be
    // at 10 * (1 - 3 * e^-2) = 5.94.
    if (frame == 17) {
      EXPECT_NEAR(value, 6, 1);  // about two thirds after the smooth time
    }
  }
  EXPECT_NEAR(value, 10, 0.01f);
  // No time passes, so the value comes back untouched whatever the velocity.
  EXPECT_EQ(SmoothDamp(1, 2, velocity, 0.3f, 0), 1);
}

TEST(Maths, ColoursAsText) {
  EXPECT_EQ((Color{1, 0.5f, 0, 1}).ToHex(), "#FF8000");
  EXPECT_EQ((Color{0, 0, 0, 0}).ToHex(), "#00000000");
  EXPECT_EQ(Color::FromHex("#ff0000"), Color::Red);
  EXPECT_EQ(Color::FromHex("00000000"), Color::Clear);
  // Wrong lengths, except for #GG0000, which has the right length but no hexadecimal digits.
  for (const char* bad : {"", "#", "#FFF", "#GG0000", "red", "#FF00001"})
    EXPECT_FALSE(Color::FromHex(bad)) << bad;
}

TEST(Maths, Boxes) {
  Bounds box{{0, 0, 0}, {1, 1, 1}};
  EXPECT_EQ(box.ClosestPoint({3, 0.5f, -9}), Vec3(1, 0.5f, -1));
  box.Encapsulate(Vec3(3, 0, 0));
  // Exact, because every half and sum here is a whole number.
  EXPECT_EQ(box, Bounds::FromMinMax({-1, -1, -1}, {3, 1, 1}));
  Rect rect{1, 2, 3, 4};
  EXPECT_TRUE(rect.Contains({1, 2}));
  // x + width is 4, and the upper edge is outside.
  EXPECT_FALSE(rect.Contains({4, 2}));
}

TEST(Curve, GoesThroughItsKeysAndStaysFlatOutside) {
  Curve ease = Curve::EaseInOut(0, 0, 2, 10);
  EXPECT_EQ(ease.Evaluate(-1), 0);
  EXPECT_EQ(ease.Evaluate(1), 5);
  EXPECT_EQ(ease.Evaluate(3), 10);
  // A straight line would already be at 1 here, so this shows the slow start.
  EXPECT_LT(ease.Evaluate(0.2f), 0.5f);
  EXPECT_NEAR(Curve::Linear(1, 1, 3, 5).Evaluate(1.5f), 2, 1e-6f);
  EXPECT_EQ(Curve().Evaluate(1), 0);

  // Infinite slopes turn a stretch into a step that holds its first value. Two keys share the time
  // 1, and the later one counts from there.
  float step = std::numeric_limits<float>::infinity();
  Curve steps({{0, 1, 0, step}, {1, 2, step, 0}, {1, 3, 0, 0}});
  EXPECT_EQ(steps.Evaluate(0.99f), 1);
  EXPECT_EQ(steps.Evaluate(1), 3);
}

TEST(Random, TheSameSeedGivesTheSameSequence) {
  Random a(5), b(5), other(6);
  // Single draws of two seeds may agree by chance, so one difference in ten is enough.
  bool differs = false;
  for (int i = 0; i < 10; ++i) {
    uint32_t draw = a.Next();
    EXPECT_EQ(draw, b.Next());
    differs |= draw != other.Next();
  }
  EXPECT_TRUE(differs);
}

TEST(Random, Ranges) {
  Random random(1);
  int counts[4] = {};
  for (int i = 0; i < 40000; ++i) {
    // The upper end is excluded for whole numbers: -1 to 2 become the indices 0 to 3. A 3 would
    // write past the array.
    ++counts[random.Range(-1, 3) + 1];
    float value = random.Range(2.0f, 5.0f);
    EXPECT_TRUE(value >= 2 && value <= 5);
    EXPECT_LE(glm::length(random.InsideUnitCircle()), 1.0001f);
    EXPECT_LE(glm::length(random.InsideUnitSphere()), 1.0001f);
  }
  for (int count : counts) EXPECT_NEAR(count, 10000, 400);
  EXPECT_EQ(random.Range(3, 3), 3);
  // The width of this range does not fit in an int.
  int wide = random.Range(INT32_MIN, INT32_MAX);
  EXPECT_LT(wide, INT32_MAX);
}

TEST(Random, GuidsDiffer) {
  std::string guid = NewGuid();
  EXPECT_EQ(guid.size(), 36u);
  // In the usual 8-4-4-4-12 layout this place holds the version, and 4 stands for random.
  EXPECT_EQ(guid[14], '4');
  EXPECT_NE(guid, NewGuid());
}

}  // namespace
