/*
 * Checks the numbered easing shapes against their end points and known values, then EaseShape with
 * a curve and with its default.
 */
#include "engine/tween/ease.h"

#include <gtest/gtest.h>

TEST(Ease, EveryShapeGoesFromZeroToOne) {
  for (int number = 0; number <= 31; ++number) {
    Ease ease = static_cast<Ease>(number);
    EXPECT_NEAR(Evaluate(ease, 0), 0, 1e-6) << EnumText(ease);
    EXPECT_NEAR(Evaluate(ease, 1), 1, 1e-6) << EnumText(ease);
    EXPECT_NEAR(Evaluate(ease, 0.0001f), 0, 0.02) << EnumText(ease);
    EXPECT_NEAR(Evaluate(ease, 0.9999f), 1, 0.02) << EnumText(ease);
    // From 2 on the shapes come in threes (in, out, in-out), so the in-out ones are 4, 7, 10 and
    // so on to 31.
    bool isInOut = number >= 4 && (number - 4) % 3 == 0;
    if (isInOut) {
      EXPECT_NEAR(Evaluate(ease, 0.5f), 0.5, 1e-5) << EnumText(ease);
      // Samples on both sides of the middle catch a jump where the two halves meet.
      EXPECT_NEAR(Evaluate(ease, 0.4999f), Evaluate(ease, 0.5001f), 0.03) << EnumText(ease);
    }
  }
}

TEST(Ease, KnownPoints) {
  struct {
    int number;
    float share, value;
  } cases[] = {
      {0, 0.5f, 0.75f},         {1, 0.3f, 0.3f},         {2, 0.5f, 0.292893f},
      {3, 0.5f, 0.707107f},     {5, 0.5f, 0.25f},        {6, 0.5f, 0.75f},
      {7, 0.25f, 0.125f},       {8, 0.5f, 0.125f},       {13, 0.25f, 0.03125f},
      {15, 0.5f, 0.96875f},     {17, 0.5f, 0.03125f},    {18, 0.5f, 0.96875f},
      {20, 0.6f, 0.2f},         {21, 0.4f, 0.8f},        {23, 0.5f, -0.015625f},
      {24, 0.5f, 1.015625f},    {26, 0.5f, -0.0876975f}, {27, 0.5f, 1.0876975f},
      {28, 0.25f, -0.0996818f}, {29, 0.5f, 0.234375f},   {30, 0.5f, 0.765625f},
      {32, 0.5f, 0.5f},         {-1, 0.5f, 0.5f},
  };
  // 32 and -1 lie outside the enum and must come out linear: 0.5 stays 0.5.
  for (const auto& point : cases)
    EXPECT_NEAR(Evaluate(static_cast<Ease>(point.number), point.share), point.value, 1e-5)
        << "ease " << point.number;
}

TEST(Ease, CurveShapesToo) {
  EaseShape shape(Curve::Linear(0, 2, 1, 4));
  // Curve values pass through unclamped: halfway from 2 to 4 is 3.
  EXPECT_FLOAT_EQ(shape(0.5f), 3);
  EXPECT_FLOAT_EQ(EaseShape()(0.5f), 0.75f);
}
