#pragma once

#include <epoxy/gl.h>

#include "engine/render/gpu_object.h"
#include "engine/render/window.h"

// The graphics device as the drawing code sees it. Only for files of this room.
class Gpu {
 public:
  struct Abilities {
    bool rawColorReads = false;   // textures with colours can be read as stored
    bool rawColorWrites = false;  // colours can be written without conversion
    bool floatTargets = false;
    bool isSoftware = false;
    int largestTexture = 2048;
    int mostSamples = 1;
    std::string name;
  };
  static const Abilities& Can();
  static Abilities& Change();  // tests take abilities away
  static bool IsThere();

  // Makes a program of a vertex and a fragment shader. None if that fails; `error` then says why.
  static GpuObject BuildProgram(const std::string& vertex, const std::string& fragment,
                                std::string& error);

  static DrawStatistics& Counting();  // of the frame that is being drawn
  static void EndFrameCount();
};

// As long as one lives, colours are stored as the shader writes them, even where the target would
// encode them. Does nothing on devices that can't.
class RawColorWrites {
 public:
  RawColorWrites() {
    if (Gpu::Can().rawColorWrites) glDisable(GL_FRAMEBUFFER_SRGB_EXT);
  }
  ~RawColorWrites() {
    if (Gpu::Can().rawColorWrites) glEnable(GL_FRAMEBUFFER_SRGB_EXT);
  }
  RawColorWrites(const RawColorWrites&) = delete;
};
