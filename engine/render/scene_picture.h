#pragma once

#include <vector>

#include "engine/render/camera.h"
#include "engine/render/draw_list.h"

// Draws cameras and canvases into the frame.
class ScenePicture {
 public:
  // Set this while something covers everything that cameras show on the screen: then only canvases
  // are drawn. Meshes that come into view are still sent to the device, so that they are ready when
  // the cover goes. Textures are only sent when they are first drawn.
  static void SetCovered(bool covered);
  static void DrawFrame(const std::vector<CanvasPicture*>& onScreen);
  // One camera into a target of its own, as it sees now.
  static void DrawInto(Camera& camera, RenderTarget& target, bool transparent);
  static std::vector<uint8_t> ReadFrame(int& width, int& height);  // RGBA, rows from below
};
