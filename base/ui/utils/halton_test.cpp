/*
 * Checks the stepped sequence against known fractions and against the direct formula, then the box
 * and disk helpers built on them. The helpers share state between calls, so the order of the calls
 * in the last two tests decides the expected values. Both tests therefore begin with a Reset().
 */
#include "base/ui/utils/halton.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace Parlex::Utilities::Utils;

namespace {

void ExpectSame(const Vec3& a, const Vec3& b) { EXPECT_LT(glm::distance(a, b), 1e-5f); }

TEST(HaltonSequence, FirstSteps) {
  // Mirrored digits of 1 to 7: step 5 is 101, 12 and 10 in bases 2, 3 and 5, so 0.625, 7/9 and
  // 0.04.
  const float x[] = {0.5f, 0.25f, 0.75f, 0.125f, 0.625f, 0.375f, 0.875f};
  const float y[] = {1 / 3.f, 2 / 3.f, 1 / 9.f, 4 / 9.f, 7 / 9.f, 2 / 9.f, 5 / 9.f};
  const float z[] = {0.2f, 0.4f, 0.6f, 0.8f, 0.04f, 0.24f, 0.44f};
  HaltonSequence sequence;
  for (int i = 0; i < 7; ++i) {
    EXPECT_EQ(sequence.Increment(), i + 1);
    ExpectSame(sequence.Point(), {x[i], y[i], z[i]});
  }
  Vec3 before = sequence.Point();
  EXPECT_EQ(sequence.Increment(false), 8);
  EXPECT_EQ(sequence.Point().x, before.x);
  EXPECT_NE(sequence.Point().y, before.y);
}

TEST(HaltonSequence, FollowsTheInverseApartFromRounding) {
  HaltonSequence sequence;
  for (int i = 1; i <= 20000; ++i) {
    sequence.Increment();
    Vec3 exact{UtilsHaltonBox::Halton(i, 2), UtilsHaltonBox::Halton(i, 3),
               UtilsHaltonBox::Halton(i, 5)};
    // The tolerance is wider than in ExpectSame, because the stepped point gathers rounding errors
    // over 20000 steps.
    ASSERT_LT(glm::distance(sequence.Point(), exact), 1e-3f) << i;
  }
}

TEST(UtilsHaltonBox, SharesOneSequence) {
  Vec3 center{1, 2, 3}, size{2, 6, 10};
  UtilsHaltonBox::Reset(-5);
  EXPECT_EQ(UtilsHaltonBox::CurrentIndex(), 0);
  ExpectSame(UtilsHaltonBox::NextPosition(center, size), center - size / 2.0f);
  ExpectSame(UtilsHaltonBox::NextPosition(center, size), center + size * Vec3(0, -1 / 6.f, -0.3f));
  std::vector<Vec3> none, two(2);
  UtilsHaltonBox::FillBatch(center, size, none);
  EXPECT_EQ(UtilsHaltonBox::CurrentIndex(), 2);
  UtilsHaltonBox::FillBatch(Vec3(0), Vec3(1), two);
  // The batch took indices 2 and 3; index 3 has the shares 0.75, 1/9 and 0.6, less 0.5 each.
  ExpectSame(two[1], {0.25f, -0.5f + 1 / 9.f, 0.1f});
  // Index 4: x is 4 * (0.125 - 0.5) = -1.5, z is 9 * (4/9 - 0.5) = -0.5, and the height is 2 + 5.
  ExpectSame(UtilsHaltonBox::NextPosition2D(center, {4, 9}, 5),
             {center.x - 1.5f, 7, center.z - 0.5f});
  // Index 5 gives x = 0.625 - 0.5 = 0.125, which the quarter turn about the up axis carries to -z.
  ExpectSame(UtilsHaltonBox::NextPosition(Vec3(0), Vec3(1, 0, 0), AngleAxis(90, kUp)),
             {0, 0, -0.125f});

  EXPECT_EQ(UtilsHaltonBox::Halton(6, 2), 0.375f);
  EXPECT_EQ(UtilsHaltonBox::Halton(0, 2), 0);
  EXPECT_THROW(UtilsHaltonBox::Halton(3, 1), std::invalid_argument);
}

TEST(UtilsHaltonSequence, SkipsAndStaysInTheDisk) {
  UtilsHaltonSequence::Reset();
  UtilsHaltonSequence::Skip(3);
  // Three steps are skipped, so this is the fourth point.
  ExpectSame(UtilsHaltonSequence::Next01(true, true, true), {0.125f, 4 / 9.f, 0.8f});
  for (int i = 0; i < 100; ++i)
    EXPECT_LE(glm::distance(Game::UtilsHaltonDisk::NextInDisk({5, 1, 5}, 2), Vec3(5, 1, 5)), 2);
}

}  // namespace
