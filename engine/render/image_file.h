#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/core/maths.h"

// Pictures in files: PNG and JPEG in, PNG out. RGBA, rows from below.
struct ImageFile {
  int width = 0, height = 0;
  std::vector<uint8_t> rgba;

  static IVec2 SizeOf(const uint8_t* bytes, size_t size);      // (0, 0) when it is none
  static ImageFile Decode(const uint8_t* bytes, size_t size);  // empty when it is none
  static std::vector<uint8_t> EncodePng(int width, int height, const std::vector<uint8_t>& rgba);
};
