/*
 * Steps a small scene of a hero, a free look rig that follows it and a camera with a driver
 * through simulated frames, and checks where the camera ends up. The fixture runs one frame, so
 * the tests start with the camera already placed by the rig.
 */
#include <gtest/gtest.h>

#include "engine/camera/camera_driver.h"
#include "engine/camera/free_look_rig.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/testing/test_game.h"
#include "engine/tween/tween.h"

namespace {

class CameraTest : public testing::Test {
 protected:
  CameraTest() {
    hero = SceneObject::Create("Hero");
    camera = SceneObject::Create("Main camera");
    driver = camera->Add<CameraDriver>();
    rigObject = SceneObject::Create("Rig");
    rig = rigObject->Add<FreeLookRig>([&](FreeLookRig& made) {
      made.SetFollow(&hero->GetTransform());
      // Heights 4, 2 and 0 from top to bottom, all at radius 5.
      for (int i = 0; i < 3; ++i) made.SetOrbit(i, {static_cast<float>(4 - 2 * i), 5});
    });
    game.Frame();
  }

  Transform& Hero() { return hero->GetTransform(); }
  Transform& Eye() { return camera->GetTransform(); }
  float Yaw() { return Eye().EulerAngles().y; }

  TestGame game;
  Ref<SceneObject> hero, camera, rigObject;
  Ref<CameraDriver> driver;
  Ref<FreeLookRig> rig;
};

TEST_F(CameraTest, ADragTurnsByItsLengthAtAnyFrameRate) {
  for (int frames : {1, 8})
    for (double rate : {30, 144}) {
      float before = Yaw(), height = rig->Height();
      // Splits 20 degrees and 0.1 of height over the frames, 2.5 degrees each for 8: the sum must
      // not depend on their number or length.
      for (int i = 0; i < frames; ++i) {
        rig->SetHorizontalInput(20.0f / static_cast<float>(frames));
        rig->SetVerticalInput(0.1f / static_cast<float>(frames));
        game.Frame(1 / rate);
      }
      // The input stopped without a final zero.
      game.Frames(20, 1 / rate);
      EXPECT_NEAR(DeltaAngle(before, Yaw()), 20, 0.1);
      EXPECT_NEAR(rig->Height() - height, 0.1, 1e-4);
    }
}

TEST_F(CameraTest, HangsOnTheCharacterOrKeepsItsHeading) {
  for (CameraBinding binding : {CameraBinding::SimpleFollowWorldUp, CameraBinding::WorldSpace}) {
    float heading = Yaw();
    Vec3 eye = Eye().Position();
    rig->SetBinding(binding);
    game.Frame();
    EXPECT_LT(glm::length(Eye().Position() - eye), 0.001f) << "switching";
    Hero().Rotate({0, 180, 0});
    game.Frames(3);
    EXPECT_LT(glm::length(Eye().Position() - eye), 0.001f) << "turning on the spot";

    Vec3 side = Eye().Right();
    // Walks 20 m across the view. On a string of 5 m the angle to the way shrinks to about 2 *
    // atan(e^-4), 2.1 degrees; in world space the heading stays.
    for (int i = 0; i < 120; ++i) {
      Hero().Translate(side * (20.0f / 120), false);
      game.Frame();
    }
    Vec3 way = Hero().Position() - Eye().Position();
    way.y = 0;
    if (binding == CameraBinding::WorldSpace)
      EXPECT_NEAR(DeltaAngle(heading, Yaw()), 0, 0.001);
    else
      EXPECT_LT(Angle(way, side), 5);
    EXPECT_NEAR(glm::length(way), 5, 0.001);
  }
}

TEST_F(CameraTest, KeepsItsAngleAfterATeleport) {
  const Vec3 before = Eye().Position() - Hero().Position();
  Hero().SetPosition({300, 0, 100});
  // With the string binding, a plain move of 316 m would pull the heading round.
  rig->JumpToPoint();
  game.Frame();
  EXPECT_LT(glm::distance(Eye().Position() - Hero().Position(), before), 0.001f);
}

TEST_F(CameraTest, ViewsBlendAndReturnToThePreviousOne) {
  Vec3 start = Eye().Position();
  driver->SetBlendTime(2);
  Ref<SceneObject> other = SceneObject::Create("Other view");
  other->GetTransform().SetPosition(start + Vec3(8, 0, 0));
  other->Add<CameraView>()->SetFieldOfView(80);
  Ref<Camera> lens = camera->Add<Camera>();
  // This is 1 s of 2, where the smooth step gives 0.5: 4 of the 8 m, and 70 between 60 and 80
  // degrees.
  game.Frames(60);
  EXPECT_NEAR(Eye().Position().x - start.x, 4, 0.001);
  EXPECT_NEAR(lens->FieldOfView(), 70, 0.001);
  game.Frames(59);
  EXPECT_TRUE(driver->IsBlending());
  game.Frame();
  EXPECT_FALSE(driver->IsBlending());
  EXPECT_NEAR(Eye().Position().x - start.x, 8, 0.001);
  // The rig was still placed each frame while the other view was on top, so this blends back to
  // its current pose.
  other->SetActive(false);
  game.Frames(60);
  EXPECT_NEAR(Eye().Position().x - start.x, 4, 0.001);
  game.Frames(60);
  EXPECT_NEAR(Eye().Position().x, start.x, 0.001);
}

TEST_F(CameraTest, APathFlightHasTheCameraToItself) {
  rigObject->SetActive(false);
  Eye().SetPosition({0, 10, 0});
  // With the rig off there is no view and the driver writes nothing, so the 30 m in 60 frames show
  // as 0.5 m each.
  Tween::Path(Eye(), PathType::Linear, {{0, 10, 30}}, 1).SetEase(Ease::Linear);
  for (int frame = 1; frame <= 60; ++frame) {
    game.Frame();
    EXPECT_NEAR(Eye().Position().z, frame * 0.5, 0.001);
  }
  rigObject->SetActive(true);
  // A view that follows none is reached without a blend, so one frame is enough.
  game.Frame();
  EXPECT_NEAR(glm::length(Eye().Position() - Hero().Position()), std::hypot(5, 2), 0.001);
}

TEST_F(CameraTest, CanBeForcedToAPoseAndShaken) {
  Hero().SetPositionAndRotation({10, 0, 0}, EulerDegrees({0, 90, 0}));
  // The hero looks along x, so 5 m behind it and 2 m up is (5, 2, 0). The next frame works that
  // place out again from the heading and height found here.
  rig->ForceCamera(Hero().PointToWorld({0, 2, -5}), Hero().Rotation());
  game.Frame();
  EXPECT_LT(glm::length(Eye().Position() - Vec3(5, 2, 0)), 0.01f);

  Vec3 still = Eye().Position();
  for (int i = 0; i < 3; ++i) {
    ASSERT_TRUE(rig->Noise(i));
    rig->Noise(i)->SetAmplitudeGain(1);
  }
  float farthest = 0;
  for (int i = 0; i < 60; ++i) {
    game.Frame();
    farthest = std::max(farthest, glm::length(Eye().Position() - still));
  }
  EXPECT_GT(farthest, 0.01f);
  // With every gain at 1 each axis shifts by at most 0.04 m, about 0.07 m in all.
  EXPECT_LT(farthest, 0.2f);
  EXPECT_EQ(rig->FinalPosition(), still);
  for (int i = 0; i < 3; ++i) rig->Noise(i)->SetAmplitudeGain(0);
  game.Frame();
  EXPECT_EQ(Eye().Position(), still);
}

TEST_F(CameraTest, StaysOnTheCharactersSideOfAWall) {
  const Vec3 free = Eye().Position(), point = Hero().Position();
  const float far = glm::distance(free, point);
  Ref<SceneObject> wall = SceneObject::Create("Wall");
  wall->Add<BoxCollider>([](BoxCollider& made) { made.SetSize({9, 9, 0.5f}); });
  for (float share : {0.8f, 0.2f}) {
    wall->GetTransform().SetPosition(glm::mix(point, free, share));
    const Vec3 before = Eye().Position();
    game.Frame();
    // The near wall leaves too little room in front of it, so the camera swings to the view from
    // above at 40 m a second, 0.67 m in this frame.
    if (share < 0.5f) {
      EXPECT_LT(glm::distance(Eye().Position(), before), 1) << "it swings up without a cut";
      game.Seconds(0.5);
    }
    EXPECT_GT(Eye().Position().z, wall->GetTransform().Position().z + 0.25f);
    EXPECT_GT(glm::distance(Eye().Position(), point), 2) << "in its head";
  }
  DestroyNow(wall);
  game.Frame();
  EXPECT_LT(glm::distance(Eye().Position(), point), far - 0.5f) << "it comes back slowly";
  // In 3 s the 4.8 m held back shrink by e^-10, to less than a millimetre.
  game.Frames(180);
  EXPECT_LT(glm::distance(Eye().Position(), free), 0.02f);

  // A capsule never counts as firm, even one that stands still.
  SceneObject::Create("Post")->Add<CapsuleCollider>([&](CapsuleCollider& made) {
    made.SetCenter(glm::mix(point, free, 0.3f));
    made.SetHeight(4);
  });
  game.Frame();
  EXPECT_LT(glm::distance(Eye().Position(), free), 0.02f) << "it looks past a post";
}

TEST_F(CameraTest, StaysAboveTheHillBehindADownhillRunner) {
  const Vec3 level = Eye().Position() - Hero().Position();
  Ref<SceneObject> hill = SceneObject::Create("Hill");
  hill->Add<BoxCollider>([](BoxCollider& made) { made.SetSize({30, 1, 30}); });
  // At 20 degrees the ground behind rises by 0.36 m per metre, below the limit of 0.6, so 5 m back
  // adds 1.8 m. Ground that falls away behind adds nothing.
  for (float angle : {20.0f, -20.0f, 0.0f}) {
    hill->GetTransform().SetPositionAndRotation({0, -1.5f, 0}, EulerDegrees({angle, 0, 0}));
    game.Frames(180);
    const float rise = angle > 0 ? 5 * std::tan(angle * kDegreesToRadians) : 0;
    EXPECT_NEAR(Eye().Position().y - Hero().Position().y, level.y + rise, 0.02f) << angle;
  }
}

TEST_F(CameraTest, WithoutItsPointItHoldsThePose) {
  Vec3 eye = Eye().Position();
  game.ExpectError("no point to follow");
  DestroyNow(hero);
  rig->SetHorizontalInput(50);
  // The rig gives no pose, so the driver leaves the camera alone; only the first of these frames
  // logs.
  game.Frames(5);
  EXPECT_EQ(Eye().Position(), eye);
  EXPECT_EQ(game.CountLines("no point to follow"), 1);
}

}  // namespace
