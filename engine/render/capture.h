#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/maths.h"
#include "engine/core/ref.h"
#include "engine/render/texture.h"

class Camera;

// Pixels as shown, RGBA, rows from below.
struct Picture {
  int width = 0, height = 0;
  std::vector<uint8_t> rgba;

  Color At(int x, int y) const;
  bool IsEmpty() const { return rgba.empty(); }
  bool SavePng(const std::string& path) const;  // false: the log says why
  std::vector<uint8_t> ToPng() const;
};

// Pictures of the game, empty without a device.
class Capture {
 public:
  static Picture Frame();  // the whole last frame, canvases included
  // What this camera sees now, without canvases on the screen. The camera may be disabled.
  static Picture Of(const Ref<Camera>& camera, int width, int height, bool transparent = false);
};
