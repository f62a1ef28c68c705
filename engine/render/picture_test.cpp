#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/render/capture.h"
#include "engine/testing/picture_scene.h"
#include "engine/render/renderer.h"

namespace {

const std::string kStreet = R"(
    {"name": "Sun", "rotation": [50, -35, 0], "components": [{"type": "Sun"}]},
    {"name": "Sky", "components": [{"type": "Sky"}]},
    {"name": "Ground", "scale": [60, 1, 60],
     "components": [{"type": "MeshRenderer", "mesh": "builtin/plane"}]},
    {"name": "Box", "position": [0, 0.5, 2],
     "components": [{"type": "MeshRenderer", "mesh": "builtin/rounded_box"}]})";

TEST(Pictures, AreTheSameInEveryRun) {
  Picture first;
  for (int run = 0; run < 2; ++run) {
    TestGame game(PictureScene(kStreet));
    game.Frames(5);
    Picture picture = Capture::Frame();
    ASSERT_EQ(picture.width, 1280);
    ASSERT_EQ(picture.height, 720);
    if (run == 0) first = picture;
    else EXPECT_EQ(picture.rgba, first.rgba);
  }
}

}  // namespace
