#include "engine/render/particle_system.h"

#include <gtest/gtest.h>

#include "engine/testing/test_game.h"

namespace {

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
  for (bool worldSpace : {true, false}) {
    Ref<ParticleSystem> drops = Make(worldSpace, {-90, 30, 0}, {1, 1, 1});
    drops->Emit(1);
    game.Seconds(1);
    Vec3 place = drops->WorldBounds().center;
    EXPECT_NEAR(place.y, -4.9f, 0.2f);
    EXPECT_NEAR(glm::length(Vec2(place.x, place.z)), 0, 1e-3f);
  }
}

TEST(ParticleSystemTest, NothingComesFromAnObjectWithoutSize) {
  TestGame game;
  Ref<ParticleSystem> drops = Make(false, {0, 0, 0}, {0, 0, 0});
  drops->Emit(3);
  EXPECT_EQ(drops->Count(), 0);
}

TEST(ParticleSystemTest, NoTwoSystemsThrowAlike) {
  TestGame game;
  Vec3 places[2];
  for (Vec3& place : places) {
    Ref<ParticleSystem> drops = Make(true, {0, 0, 0}, {1, 1, 1});
    drops->Change().startSpeed = {1, 1};
    drops->Emit(1);
    game.Frame();
    place = drops->WorldBounds().center;
  }
  EXPECT_NE(places[0], places[1]);
}

}  // namespace
