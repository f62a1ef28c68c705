/*
 * Turns what was drawn into pixels in memory and, if wanted, into a PNG file. Frame reads back the
 * last frame, while Of draws one camera into a target of its own and reads that. Both return a
 * Picture, and ToPng and SavePng refuse one without pixels.
 */
#include "engine/render/capture.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/render/image_file.h"
#include "engine/render/material_prepared.h"
#include "engine/render/render_world.h"
#include "engine/render/scene_picture.h"

Color Picture::At(int x, int y) const {
  if (x < 0 || y < 0 || x >= width || y >= height) return Color::Clear;
  // Rows follow each other without gaps, four bytes a texel: with a width of 4, x 1 in row 2
  // starts at byte (2 * 4 + 1) * 4 = 36.
  const uint8_t* texel =
      &rgba[(static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)) * 4];
  return {texel[0] / 255.0f, texel[1] / 255.0f, texel[2] / 255.0f, texel[3] / 255.0f};
}

std::vector<uint8_t> Picture::ToPng() const {
  return IsEmpty() ? std::vector<uint8_t>() : ImageFile::EncodePng(width, height, rgba);
}

bool Picture::SavePng(const std::string& path) const {
  if (IsEmpty()) {
    Log::Error("there is no picture for " + path);
    return false;
  }
  FileResult result = Files::Write(path, ToPng());
  if (!result) Log::Error(path + " cannot be written: " + result.error);
  return static_cast<bool>(result);
}

Picture Capture::Frame() {
  Picture picture;
  picture.rgba = ScenePicture::ReadFrame(picture.width, picture.height);
  // A picture is opaque, whatever alpha the window had.
  for (size_t i = 3; i < picture.rgba.size(); i += 4) picture.rgba[i] = 255;
  return picture;
}

Picture Capture::Of(const Ref<Camera>& camera, int width, int height, bool transparent) {
  if (!camera || !Window::HasDevice() || width < 1 || height < 1) return {};
  RenderTarget target(width, height);
  RenderWorld::UpdatePlaces();
  ScenePicture::DrawInto(*camera, target, transparent);
  Picture picture{target.Width(), target.Height(), target.ReadPixels()};
  for (size_t i = 0; i < picture.rgba.size(); i += 4) {
    uint8_t* texel = &picture.rgba[i];
    if (!transparent) texel[3] = 255;
    // Alpha 0 would divide by zero below, and at 255 the division changes nothing.
    if (texel[3] == 0 || texel[3] == 255) continue;
    // The camera's colours are multiplied by their alpha; files and textures need them whole.
    for (int part = 0; part < 3; ++part) {
      // The division belongs in light, not in the values as seen, hence the way there and back: a
      // light of 0.25 at alpha 128 becomes 0.25 * 255 / 128, about 0.5. Clamp01 catches results
      // above 1, which would not fit into a byte.
      float light =
          ToLight(static_cast<float>(texel[part]) / 255) * 255 / static_cast<float>(texel[3]);
      texel[part] = static_cast<uint8_t>(std::lround(Clamp01(ToSeen(light)) * 255));
    }
  }
  return picture;
}
