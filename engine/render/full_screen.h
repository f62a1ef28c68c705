#pragma once

#include "engine/render/post_volume.h"
#include "engine/render/texture.h"

// Passes over a whole picture.
class FullScreen {
 public:
  static void Copy(Texture& source, unsigned framebuffer, int width, int height);
  // Copies into a picture that can't hold anything brighter than white.
  static void Settle(Texture& source, unsigned framebuffer, int width, int height);
  // Converts linear light for a picture that holds colours as seen.
  static void Encode(Texture& source, unsigned framebuffer, int width, int height);
  // Smooths jagged edges, for devices on which multisampling costs too much.
  static void SmoothEdges(Texture& source, unsigned framebuffer, int width, int height);
  // Copies without any conversion.
  static void Present(Texture& source, unsigned framebuffer, int width, int height);

  // Both draw over the picture in place.
  static void AddBloom(Texture& color, unsigned framebuffer, int width, int height,
                       const Bloom& bloom);
  static void AddDepthOfField(Texture& color, unsigned depthTexture, unsigned framebuffer,
                              int width, int height, float near, float far, bool orthographic,
                              const DepthOfField& depthOfField);
};
