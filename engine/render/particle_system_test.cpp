/*
 * Runs particle systems in a test game without drawing checks and reads the outcome back through
 * WorldBounds and Count. Make builds a system that emits nothing by itself, and each test then
 * switches on the one thing it is about: a call of Emit, a rate, bursts or collisions. The size is
 * 0, so the bounds of a single particle shrink to its place, and the tests read that place as the
 * centre of WorldBounds. A TestGame has to exist before Make is called, and time only passes in
 * its Seconds and Frame.
 */
#include "engine/render/particle_system.h"

#include <gtest/gtest.h>

#include "engine/testing/test_game.h"

namespace {

// The rate of 0 leaves emission to the test, and the lifetime of 9 s outlasts the longest run
// here, 3 s, so that Count does not drop by ageing. With a start speed of 0 only gravity moves a
// particle.
Ref<ParticleSystem> Make(bool worldSpace, const Vec3& turned, const Vec3& scale) {
  Ref<SceneObject> object = SceneObject::Create("Drops");
  object->GetTransform().SetEulerAngles(turned);
  object->GetTransform().SetLocalScale(scale);
  return object->Add<ParticleSystem>([worldSpace](ParticleSystem& made) {
    made.Change() = {.worldSpace = worldSpace,
                     .rate = 0,
                     .shape = EmitterShape::Point,
                     .lifetime = {9, 9},
                     .startSpeed = {0, 0},
                     .size = {0, 0},
                     .gravity = 1};
  });
}

TEST(ParticleSystemTest, ParticlesFallDownHoweverTheirObjectIsTurned) {
  TestGame game;
  // The turn of the object must matter neither to particles kept in the world nor to those kept in
  // the object's own space, where gravity has to be turned back.
  for (bool worldSpace : {true, false}) {
    Ref<ParticleSystem> drops = Make(worldSpace, {-90, 30, 0}, {1, 1, 1});
    drops->Emit(1);
    game.Seconds(1);
    Vec3 place = drops->WorldBounds().center;
    // Half of 9.8 m/s² over 1 s is 4.9 m; the tolerance leaves room for moving in steps of a
    // frame.
    EXPECT_NEAR(place.y, -4.9f, 0.2f);
    EXPECT_NEAR(glm::length(Vec2(place.x, place.z)), 0, 1e-3f);
  }
}

TEST(ParticleSystemTest, ParticlesBounceOffTheFloorAndReportTheHit) {
  TestGame game;
  Ref<SceneObject> floor = SceneObject::Create("Floor");
  int told = 0;
  // Stands in for real physics: a floor at height -1 that is hit only on the way down, by a step
  // that starts at or above it and ends below. A step from -0.9 to -1.1 hits, one from -1.1 to
  // -0.9 does not.
  ParticleSystem::SetPhysics(
      [&](const Vec3& from, const Vec3& to, LayerMask, ParticleSystem::Hit& hit) {
        hit = {floor, {from.x, -1, from.z}, kUp};
        return from.y >= -1 && to.y < -1;
      },
      [&](const Ref<SceneObject>&, const Ref<SceneObject>&) { ++told; });
  for (bool worldSpace : {true, false}) {
    told = 0;
    // The scale of 2 would shift the floor for particles in the object's own space if places were
    // not converted for the physics and back.
    Ref<ParticleSystem> drops = Make(worldSpace, {-90, 30, 0}, {2, 2, 2});
    drops->Change().collides = true;
    drops->Emit(1);
    game.Seconds(3);
    EXPECT_GT(told, 0) << worldSpace;
    EXPECT_GE(drops->WorldBounds().center.y, -1) << worldSpace;
  }
}

TEST(ParticleSystemTest, EveryRoundHasItsBursts) {
  TestGame game;
  Ref<ParticleSystem> drops = Make(true, {0, 0, 0}, {1, 1, 1});
  drops->Change().duration = 0.5f;
  drops->Change().bursts = {{0, 1}, {0.3f, 1}};
  game.Seconds(1.9);
  // Rounds start at 0, 0.5, 1 and 1.5 s with bursts at 0 and 0.3 s in each, so the last is at 1.8
  // s: 4 rounds of 2 particles make 8.
  EXPECT_EQ(drops->Count(), 8);
}

TEST(ParticleSystemTest, SomethingSlowLeavesNothingBehind) {
  TestGame game;
  Ref<ParticleSystem> drops = Make(true, {0, 0, 0}, {1, 1, 1});
  drops->Change().rate = 10;
  drops->Change().leastSpeed = 2;
  auto countAfterSecondAt = [&](float speed) {
    // Particles of the run before live for 9 s and would be counted again.
    drops->Clear();
    for (int i = 0; i < 60; ++i) {
      // 60 frames make a second, so at speed 5 each step is 5/60 m.
      drops->GetTransform().SetPosition(drops->GetTransform().Position() +
                                        kForward * speed / 60.0f);
      game.Frame();
    }
    return drops->Count();
  };
  EXPECT_EQ(countAfterSecondAt(0), 0);
  EXPECT_NEAR(countAfterSecondAt(5), 10, 1);
  // Speed 1 is below leastSpeed after a run above it, so emission has to stop again and not merely
  // start late.
  EXPECT_EQ(countAfterSecondAt(1), 0);
}

TEST(ParticleSystemTest, NothingComesFromAnObjectWithoutSize) {
  TestGame game;
  Ref<ParticleSystem> drops = Make(false, {0, 0, 0}, {0, 0, 0});
  drops->Emit(3);
  EXPECT_EQ(drops->Count(), 0);
}

TEST(ParticleSystemTest, NoTwoSystemsGetTheSameRandomNumbers) {
  TestGame game;
  Vec3 places[2];
  for (Vec3& place : places) {
    Ref<ParticleSystem> drops = Make(true, {0, 0, 0}, {1, 1, 1});
    drops->Change().startSpeed = {1, 1};
    drops->Emit(1);
    // Both particles start at the same point with the same speed; a frame is needed before their
    // directions show as different places.
    game.Frame();
    place = drops->WorldBounds().center;
  }
  EXPECT_NE(places[0], places[1]);
}

}  // namespace
