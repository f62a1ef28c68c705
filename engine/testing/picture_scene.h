#pragma once

#include "engine/testing/test_game.h"

// For tests that look at pictures: a scene with a main camera at the origin looking along z, and
// the given objects.
inline TestGame::Setup PictureScene(const std::string& objects, const std::string& camera = "",
                                    int width = 1280, int height = 720) {
  TestGame::Setup setup;
  setup.files["a.scene.json"] =
      R"({"objects": [{"name": "Camera", "position": [0, 0, 0],
          "components": [{"type": "Camera", "isMain": true)" +
      camera + "}]}" + (objects.empty() ? "" : ", " + objects) + "]}";
  setup.screen = ScreenMode::OffScreen;
  setup.width = width;
  setup.height = height;
  return setup;
}
