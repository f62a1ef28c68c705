/*
 * Runs small scenes for a few frames and checks what is seen, what is reported and how cameras
 * convert points. Most tests open no device, because visibility and camera mathematics work
 * without one; the last one draws and reads pixels back. In the visibility tests a change is
 * followed by at least one frame before its effect is checked.
 */
#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/render/capture.h"
#include "engine/render/culling_group.h"
#include "engine/render/detail_group.h"
#include "engine/render/pipeline_settings.h"
#include "engine/render/renderer.h"
#include "engine/render/window.h"
#include "engine/testing/picture_scene.h"

namespace {

TestGame::Setup WithoutDevice(const std::string& objects, const std::string& camera = "") {
  TestGame::Setup setup = PictureScene(objects, camera);
  setup.screen = ScreenMode::None;
  return setup;
}

const std::string kBox =
    R"({"name": "Box", "position": [0, 0, 5], "components": [{"type": "MeshRenderer", "mesh": "builtin/box"}]})";

TEST(Views, DetailGroupsHideWhatIsTooSmall) {
  TestGame game(WithoutDevice(kBox));
  game.Frame();
  Ref<MeshRenderer> box = game.Get<MeshRenderer>("Box");
  Ref<DetailGroup> group = box->Owner().Add<DetailGroup>([&](DetailGroup& made) {
    made.SetLevels({{0.1f, {box}}});
    made.SetSize(10);
  });
  // Runs a frame after the move, so that the answer belongs to this distance and not to the one
  // before.
  auto isDrawnAt = [&](float distance) {
    box->GetTransform().SetPosition({0, 0, distance});
    game.Frame();
    return box->IsSeen();
  };
  // With a field of view of 60 degrees, a size of 10 fills 10 / (2 * 86.6 * tan 30°) = 0.1 of the
  // picture's height at a distance of 86.6, so the limit lies between 86 and 87.
  EXPECT_TRUE(isDrawnAt(86));
  EXPECT_FALSE(isDrawnAt(87));
  // A bias of 2 doubles the limit to 173.2.
  Quality::SetDetailBias(2);
  EXPECT_TRUE(isDrawnAt(173));
  EXPECT_FALSE(isDrawnAt(174));
  // A disabled group must give the box back, here at the very distance where it was just hidden.
  group->SetEnabled(false);
  EXPECT_TRUE(isDrawnAt(174));
}

TEST(Views, CullingGroupsReportWhatIsFarBeforeTheFirstPicture) {
  TestGame game(WithoutDevice(""));
  game.Frame();
  CullingGroup group;
  group.SetReference(&game.Find("Camera")->GetTransform());
  // The two places lie on either side of the one limit, 85. Only the far one is told, as band 1; a
  // place that starts in band 0 is no change.
  group.SetPlaces({{0, 0, 84}, {0, 0, 86}});
  group.SetDistances({85});
  std::vector<std::pair<int, int>> told;
  group.changed.Add(nullptr, [&](const CullingGroup::Change& change) {
    told.emplace_back(change.index, change.band);
  });
  game.Frames(2);
  EXPECT_EQ(told, (std::vector<std::pair<int, int>>{{1, 1}}));
  // The camera comes 10 closer, so the place at 86 is now 76 away and falls back into band 0.
  game.Find("Camera")->GetTransform().SetPosition({0, 0, 10});
  game.Frame();
  EXPECT_EQ(told.back(), (std::pair{1, 0}));
}

TEST(Views, VisibilityChangesAreReportedOnceAFrame) {
  TestGame game(WithoutDevice(kBox));
  game.Frame();
  Ref<MeshRenderer> box = game.Get<MeshRenderer>("Box");
  std::string told;
  box->seenChanged.Add(&*box, [&](bool seen) { told += seen ? 's' : 'u'; });
  // Behind the camera. The second frame shows that a lasting state is not reported again.
  box->GetTransform().SetPosition({0, 0, -5});
  game.Frames(2);
  EXPECT_EQ(told, "u");
  box->GetTransform().SetPosition({0, 0, 5});
  game.Frames(2);
  EXPECT_EQ(told, "us");
  // Off and on again between two frames ends in the same state, so nothing is told.
  box->SetEnabled(false);
  box->SetEnabled(true);
  game.Frames(2);
  EXPECT_EQ(told, "us");
  // An object that is switched off counts as no longer seen, though it has not moved.
  box->Owner().SetActive(false);
  game.Frames(2);
  EXPECT_EQ(told, "usu");
}

TEST(Views, AMeshThatGrowsIsSeenWhereItReaches) {
  TestGame game(WithoutDevice(""));
  auto mesh = Shared<Mesh>::Make();
  mesh->SetPositions({{0, 0, -5}, {0, 1, -5}, {1, 0, -5}});
  Ref<SceneObject> object = SceneObject::Create("Field");
  object->Add<MeshRenderer>([&](MeshRenderer& made) { made.SetMesh(mesh); });
  game.Frames(2);
  EXPECT_FALSE(object->Get<Renderer>()->IsSeen());
  // One corner now reaches in front of the camera. The object itself stays where it is, so only
  // the mesh's new bounds can make it seen.
  mesh->SetPositions({{0, 0, -5}, {0, 1, -5}, {1, 0, 5}});
  mesh->RecalculateBounds();
  game.Frames(2);
  EXPECT_TRUE(object->Get<Renderer>()->IsSeen());
}

TEST(Views, CamerasConvertBetweenScreenAndWorld) {
  TestGame game(WithoutDevice(""));
  game.Frame();
  Ref<Camera> camera = Camera::Main();
  ASSERT_TRUE(camera);
  // A point straight ahead lands in the middle of 1280 x 720, and z is the distance along the
  // view. The next lines show that y grows upwards and that z is negative behind the camera.
  EXPECT_TRUE(NearlyEqual(camera->WorldToScreen({0, 0, 10}), Vec3(640, 360, 10)));
  EXPECT_GT(camera->WorldToScreen({1, 0, 10}).x, 640);
  EXPECT_GT(camera->WorldToScreen({0, 1, 10}).y, 360);
  EXPECT_EQ(camera->WorldToScreen({0, 0, -3}).z, -3);
  // An odd place and rotation, so that mixed-up axes or a forgotten offset cannot cancel out.
  camera->GetTransform().SetPositionAndRotation({3, 2, 1}, EulerDegrees({20, 130, 0}));
  for (bool orthographic : {false, true}) {
    camera->SetOrthographic(orthographic);
    Vec3 world = camera->ScreenToWorld({200, 100, 7});
    EXPECT_LT(glm::length(camera->WorldToScreen(world) - Vec3(200, 100, 7)), 0.01f);
    Ray ray = camera->ScreenToRay({200, 100});
    // The cross product is zero when the point lies on the ray, whichever way along it.
    EXPECT_LT(glm::length(glm::cross(world - ray.origin, ray.direction)), 0.001f);
  }
  camera->SetMain(false);
  EXPECT_FALSE(Camera::Main());
}

TEST(Views, OwnObjectsShowInTheirCameraOnly) {
  const std::string sunBehindIt = R"({"rotation": [0, 180, 0], "components": [{"type": "Sun"}]})";
  TestGame game(PictureScene(kBox + ", " + sunBehindIt,
                             R"(, "clear": "Color", "background": "#000000")", 64, 64));
  game.Frame();
  Ref<SceneObject> object = SceneObject::Create("Portrait");
  auto target = Shared<RenderTarget>::Make(64, 64);
  object->Add<Camera>([&](Camera& made) {
    made.SetTarget(target);
    made.SetClear(ClearMode::Color);
    made.SetBackground(Color::Clear);
    // From here on the box belongs to the portrait: the main picture stays black in the middle
    // until this camera is destroyed.
    made.SetOwnObjects({game.Find("Box")});
  });
  game.Frames(2);
  EXPECT_EQ(Capture::Frame().At(32, 32).r, 0);
  // The middle shows the opaque box, the corner the clear background with an alpha of 0.
  std::vector<uint8_t> portrait = target->ReadBlock(32, 32, 1, 1),
                       edge = target->ReadBlock(1, 1, 1, 1);
  EXPECT_GT(portrait[0], 200);  // lit from the front
  EXPECT_EQ(portrait[3], 255);
  EXPECT_EQ(edge[3], 0);
  Destroy(object);
  game.Frames(2);
  EXPECT_GT(Capture::Frame().At(32, 32).r, 0.2f);
}

}  // namespace
