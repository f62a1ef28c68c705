/*
 * Turns PNG and JPEG bytes into RGBA pixels and pixels into PNG with stb, flipping rows both ways
 * because images here start at the bottom.
 */
#include "engine/render/image_file.h"

#include <algorithm>
#include <climits>

#include <stb_image.h>
#include <stb_image_write.h>

IVec2 ImageFile::SizeOf(const uint8_t* bytes, size_t size) {
  IVec2 found(0);
  int channels = 0;
  // stb takes the length as an int, so larger input is refused instead of cut.
  if (size <= INT_MAX)
    stbi_info_from_memory(bytes, static_cast<int>(size), &found.x, &found.y, &channels);
  return found;
}

ImageFile ImageFile::Decode(const uint8_t* bytes, size_t size) {
  ImageFile image;
  if (size > INT_MAX) return image;
  int channels = 0;
  stbi_set_flip_vertically_on_load_thread(1);
  // The 4 asks for RGBA whatever the file holds; channels receives the file's own count and is not
  // used.
  uint8_t* pixels = stbi_load_from_memory(bytes, static_cast<int>(size), &image.width,
                                          &image.height, &channels, 4);
  if (!pixels) return {};
  image.rgba.assign(
      pixels, pixels + static_cast<size_t>(image.width) * static_cast<size_t>(image.height) * 4);
  stbi_image_free(pixels);
  return image;
}

std::vector<uint8_t> ImageFile::EncodePng(int width, int height, const std::vector<uint8_t>& rgba) {
  std::vector<uint8_t> png;
  // A global switch of stb that stays on for later writes.
  stbi_flip_vertically_on_write(1);
  stbi_write_png_to_func(
      [](void* out, void* data, int size) {
        // stb may call this several times, so the bytes are appended.
        auto* begin = static_cast<uint8_t*>(data);
        auto& bytes = *static_cast<std::vector<uint8_t>*>(out);
        bytes.insert(bytes.end(), begin, begin + size);
      },
      &png, width, height, 4, rgba.data(), width * 4);
  return png;
}
