#pragma once

#include <cstdint>
#include <string>

#include "engine/core/maths.h"

struct SDL_Window;

// The place where the game draws: a window, a picture off the screen, or nothing at all.
// Without a device everything else still works: scenes, cameras' mathematics, visibility.
class Window {
 public:
  static bool HasDevice();
  // While this is off, frames run as if there were no device. A test that needs one picture in a
  // thousand frames draws only that one.
  static bool Draws();
  static void SetDraws(bool draws);
  static IVec2 Size();  // in pixels; a changed window counts from the next frame on
  static int Width() { return Size().x; }
  static int Height() { return Size().y; }

  // A small window of its own, until it is closed; also before the game has started.
  static void ShowMessage(const std::string& text);
  static void SetSize(int width, int height);
  static SDL_Window* Handle();  // none off screen; engine/input reads its events
};

// What drawing costs. The numbers of a frame are those of the last whole one.
struct DrawStatistics {
  int drawCalls = 0;  // of cameras, shadows left out
  int shadowCalls = 0;
  int canvasCalls = 0;
  int64_t vertices = 0;  // of all these calls
  int visibleRenderers = 0;
  int textureUploads = 0;
  double engineMilliseconds = 0;  // find, sort and hand over what is seen
  double frameMilliseconds = 0;   // all of drawing

  int gpuObjects = 0;  // alive now
  int64_t gpuBytes = 0;

  static const DrawStatistics& Last();
};
