/*
 * Keeps pictures on the graphics device and puts off costly work until they are needed. New
 * content passes Accepts, gets fresh storage from Make and is filled by Send. Texels made in the
 * background wait in _coming until Receive takes them in, when the texture is bound, partly
 * replaced or read back. Send only marks the mips as old, and BindTo makes them. Render targets
 * use the same storage and add a framebuffer around it.
 */
#include "engine/render/texture.h"

#include <algorithm>
#include <array>
#include <bit>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/task.h"
#include "engine/render/full_screen.h"
#include "engine/render/gpu.h"

namespace {

RunStatic<Shared<Texture>> s_white, s_black, s_dot, s_checkered;

Shared<Texture> MakeTexel(const char* name, uint8_t brightness) {
  auto texture = Shared<Texture>::Make();
  texture->SetName(name);
  Texture::Options options;
  // One texel has no smaller levels. Its alpha is 255 for black too, so both are opaque.
  options.mips = false;
  texture->SetPixels(1, 1, std::array<uint8_t, 4>{brightness, brightness, brightness, 255},
                     options);
  return texture;
}

Shared<Texture> MakeDot() {
  constexpr int kSize = 32;
  std::vector<uint8_t> pixels;
  for (int y = 0; y < kSize; ++y)
    for (int x = 0; x < kSize; ++x) {
      // Texel centres in -1 to 1 around the middle: x = 0 gives -0.96875 and x = 31 gives 0.96875.
      Vec2 place = (Vec2(x, y) + Vec2(0.5f, 0.5f)) / static_cast<float>(kSize / 2) - Vec2(1, 1);
      // Full up to two thirds of the radius, then fading to nothing at the rim. The colour stays
      // white throughout, so filtering does not darken the edge.
      float alpha = SmoothStep(0, 1, (1 - glm::length(place)) * 3);
      pixels.insert(pixels.end(), {255, 255, 255, static_cast<uint8_t>(alpha * 255)});
    }
  auto texture = Shared<Texture>::Make();
  texture->SetName("dot");
  Texture::Options options;
  options.wrap = TextureWrap::Clamp;
  texture->SetPixels(kSize, kSize, pixels, options);
  return texture;
}

}  // namespace

const Shared<Texture>& Texture::White() {
  if (!*s_white) *s_white = MakeTexel("white", 255);
  return *s_white;
}
const Shared<Texture>& Texture::Black() {
  if (!*s_black) *s_black = MakeTexel("black", 0);
  return *s_black;
}

const Shared<Texture>& Texture::Dot() {
  if (!*s_dot) *s_dot = MakeDot();
  return *s_dot;
}

const Shared<Texture>& Texture::Checkered() {
  if (*s_checkered) return *s_checkered;
  *s_checkered = Shared<Texture>::Make();
  (*s_checkered)->SetName("checkered");
  (*s_checkered)->SetCheckers();
  return *s_checkered;
}

void Texture::SetCheckers() {
  constexpr int kSize = 16;
  std::vector<uint8_t> pixels;
  for (int y = 0; y < kSize; ++y)
    for (int x = 0; x < kSize; ++x) {
      // Squares of 4 x 4 texels: x = 5, y = 0 gives 1 + 0, which is odd and so dark.
      bool bright = (x / 4 + y / 4) % 2 == 0;
      const std::array<uint8_t, 4> magenta{255, 60, 200, 255}, dark{40, 30, 50, 255};
      const auto& color = bright ? magenta : dark;
      pixels.insert(pixels.end(), color.begin(), color.end());
    }
  Options options;
  options.filter = TextureFilter::Point;
  options.mips = false;
  SetPixels(kSize, kSize, pixels, options);
}

void Texture::SetUnreadable() {
  Log::Error("the picture cannot be read; a checkered one is shown instead", this);
  // Refills this same texture, so whoever holds it sees the checkers; its size becomes 16 x 16.
  SetCheckers();
}

bool Texture::Accepts(int width, int height, int bytesPerTexel, size_t byteCount) const {
  std::string size = std::to_string(width) + " x " + std::to_string(height);
  int largest = Gpu::IsThere() ? Gpu::Can().largestTexture : 16384;
  if (width < 1 || height < 1 || width > largest || height > largest) {
    Log::Error(
        "a texture of " + size + " is not possible here, the largest is " + std::to_string(largest),
        this);
    return false;
  }
  // Widened before multiplying: 16384 x 16384 texels of 8 bytes are 2^31, one more than an int
  // holds.
  size_t wanted =
      static_cast<size_t>(width) * static_cast<size_t>(height) * static_cast<size_t>(bytesPerTexel);
  if (byteCount == wanted) return true;
  Log::Error("a texture of " + size + " takes " + std::to_string(wanted) + " bytes and got " +
                 std::to_string(byteCount),
             this);
  return false;
}

// Does not check the size, so callers use Accepts or clamp first. Without a device only the fields
// are set. Storage from glTexStorage2D cannot change its size or format, hence a new object each
// time, with undefined content until something is sent or drawn.
void Texture::Make(int width, int height, int bytesPerTexel, const Options& options) {
  _width = width;
  _height = height;
  _bytesPerTexel = bytesPerTexel;
  _options = options;
  _rawColors = false;
  // Texels still being made belong to the old content and must not arrive in the new storage.
  _coming = nullptr;
  if (!Gpu::IsThere()) return;
  _object = GpuObject(GpuObject::Kind::Texture);
  glBindTexture(GL_TEXTURE_2D, _object.Id());
  // Levels down to a single texel: 300 x 200 gives 9, with widths 300, 150, 75, 37, 18, 9, 4, 2
  // and 1.
  int levels = options.mips ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : 1;
  unsigned format = bytesPerTexel == 1   ? GL_R8
                    : bytesPerTexel == 8 ? GL_RGBA16F
                    : options.isColor    ? GL_SRGB8_ALPHA8
                                         : GL_RGBA8;
  glTexStorage2D(GL_TEXTURE_2D, levels, format, width, height);
  bool smooth = options.filter == TextureFilter::Smooth;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                  !smooth      ? GL_NEAREST
                  : levels > 1 ? GL_LINEAR_MIPMAP_LINEAR
                               : GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
  SetWrap(options.wrap);
  int64_t texels = static_cast<int64_t>(width) * height;
  // A full chain of mips adds about a third: 256 x 256 texels of 4 bytes count as 349525 bytes
  // with mips and 262144 without.
  _object.SetBytes(texels * bytesPerTexel * (levels > 1 ? 4 : 3) / 3);
}

void Texture::SetWrap(TextureWrap wrap) {
  _options.wrap = wrap;
  if (!Handle()) return;
  glBindTexture(GL_TEXTURE_2D, Handle());
  int mode = wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, mode);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, mode);
}

void Texture::Send(int x, int y, int width, int height, const uint8_t* texels) {
  if (!Handle()) return;
  glBindTexture(GL_TEXTURE_2D, Handle());
  // Rows are packed tightly. With the default of 4, a row of 5 single bytes would be taken to fill
  // 8.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, _bytesPerTexel == 1 ? GL_RED : GL_RGBA,
                  GL_UNSIGNED_BYTE, texels);
  // Only the largest level was written. Several blocks sent before the next draw cost one making
  // of mips.
  _mipsAreOld = _options.mips;
  ++Gpu::Counting().textureUploads;
}

bool Texture::SetPixels(int width, int height, std::span<const uint8_t> rgba,
                        const Options& options) {
  if (!Accepts(width, height, 4, rgba.size())) return false;
  Make(width, height, 4, options);
  Send(0, 0, width, height, rgba.data());
  return true;
}

bool Texture::SetPixelsLater(int width, int height, std::function<std::vector<uint8_t>()> make,
                             const Options& options) {
  // The texels do not exist yet, so only the size can fail here; Receive checks their real number.
  size_t count = static_cast<size_t>(width) * static_cast<size_t>(height) * 4;
  if (!Accepts(width, height, 4, count)) return false;
  Make(width, height, 4, options);
  if (!Handle()) return true;
  // Shared with the background work, which can therefore finish writing even when this texture is
  // gone or has been made anew.
  auto texels = std::make_shared<std::vector<uint8_t>>();
  auto finish = BeginInBackground([texels, make = std::move(make)] { *texels = make(); });
  // Set after Make, which clears it. finish has to run before the texels are moved out, as the
  // other thread writes to them.
  _coming = [texels, finish] {
    finish();
    return std::move(*texels);
  };
  return true;
}

void Texture::Receive() {
  if (!_coming) return;
  // Cleared as it is taken, so the texels arrive once and later calls do nothing.
  std::vector<uint8_t> texels = std::exchange(_coming, nullptr)();
  if (texels.empty())
    SetUnreadable();
  else if (Accepts(_width, _height, 4, texels.size()))
    Send(0, 0, _width, _height, texels.data());
}

bool Texture::SetBytes(int width, int height, std::span<const uint8_t> bytes,
                       const Options& options) {
  if (!Accepts(width, height, 1, bytes.size())) return false;
  Options linear = options;
  // A single red channel has no sRGB form; this also keeps BindTo from changing its decoding.
  linear.isColor = false;
  Make(width, height, 1, linear);
  Send(0, 0, width, height, bytes.data());
  return true;
}

bool Texture::SetBlock(int x, int y, int width, int height, std::span<const uint8_t> texels) {
  if (!Accepts(width, height, _bytesPerTexel, texels.size())) return false;
  // Before the block is written, or the whole picture would later cover it. Also before the bounds
  // are checked, since an unreadable picture changes the size.
  Receive();
  if (x < 0 || y < 0 || x + width > _width || y + height > _height) {
    Log::Error("a block reaches out of its texture", this);
    return false;
  }
  Send(x, y, width, height, texels.data());
  return true;
}

std::vector<uint8_t> Texture::ReadPixels() {
  if (!Handle()) return {};
  Receive();
  // OpenGL ES cannot read a texture directly, so it is attached to a framebuffer for the moment.
  // The pixels are sized after Receive, which may have changed width and height.
  GpuObject framebuffer(GpuObject::Kind::Framebuffer);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer.Id());
  glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, Handle(), 0);
  std::vector<uint8_t> pixels(static_cast<size_t>(_width) * static_cast<size_t>(_height) * 4);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
  return pixels;
}

void Texture::BindTo(int unit, bool rawColors) {
  // The unit comes first, because Receive and the calls below bind to whichever is active.
  glActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(unit));
  Receive();
  // Bound after Receive, which may have replaced the object, and before the mips, which are made
  // for the bound texture.
  glBindTexture(GL_TEXTURE_2D, Handle());
  if (std::exchange(_mipsAreOld, false)) glGenerateMipmap(GL_TEXTURE_2D);
  // _rawColors mirrors the setting on the device, so it is sent only on a change. Make resets it,
  // as a new object starts with decoding on.
  if (!_options.isColor || rawColors == _rawColors || !Gpu::Can().rawColorReads) return;
  _rawColors = rawColors;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SRGB_DECODE_EXT,
                  rawColors ? GL_SKIP_DECODE_EXT : GL_DECODE_EXT);
}

PixelTexture::PixelTexture(int length, Format format) {
  Options options;
  options.isColor = false;
  options.mips = false;
  options.filter = TextureFilter::Point;
  options.wrap = TextureWrap::Clamp;
  int bytesPerTexel = format == Format::Byte ? 1 : 4;
  length = std::max(1, length);
  // Sized once and never again, which keeps spans from Texels valid. When the length is refused
  // they can still be written, and Upload does nothing.
  _texels.resize(static_cast<size_t>(length) * static_cast<size_t>(bytesPerTexel));
  if (!Accepts(length, 1, bytesPerTexel, _texels.size())) return;
  Make(length, 1, bytesPerTexel, options);
  // Sends the zeros, so that shaders do not read undefined texels before the first Upload.
  Upload();
}

void PixelTexture::Upload() { Send(0, 0, _width, 1, _texels.data()); }

RenderTarget::RenderTarget(int width, int height, bool withDepth, Storage storage)
    : _withDepth(withDepth), _storage(storage) {
  // Settled before Resize, which picks the format by it.
  if (_storage == Storage::Bright && !Gpu::Can().floatTargets) _storage = Storage::Color;
  Resize(width, height);
}

void RenderTarget::Resize(int width, int height) {
  // The same size keeps the content; another one makes everything anew and loses it.
  if (width == _width && height == _height) return;
  int largest = Gpu::IsThere() ? Gpu::Can().largestTexture : 16384;
  width = std::clamp(width, 1, largest);
  height = std::clamp(height, 1, largest);
  Options options;
  options.mips = false;
  options.wrap = TextureWrap::Clamp;
  options.isColor = _storage == Storage::Color;
  Make(width, height, _storage == Storage::Bright ? 8 : 4, options);
  if (!Gpu::IsThere()) return;
  // The old framebuffer refers to the texture that Make has just replaced.
  _framebuffer = GpuObject(GpuObject::Kind::Framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer.Id());
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, Handle(), 0);
  if (_withDepth) {
    _depth = GpuObject(GpuObject::Kind::Texture);
    glBindTexture(GL_TEXTURE_2D, _depth.Id());
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, width, height);
    // Depth cannot be filtered smoothly in OpenGL ES 3.0; a shader would not get usable values
    // with a linear filter.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    _depth.SetBytes(static_cast<int64_t>(width) * height * 4);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _depth.Id(), 0);
  }
  // New storage is undefined, so the colours start transparent. Depth is not cleared here.
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  // Leaves the screen's framebuffer bound, so drawing into the target needs its own bind
  // afterwards.
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void RenderTarget::CopyFrom(const Shared<Texture>& source) {
  if (!source || !source->Handle() || !Framebuffer()) return;
  FullScreen::Copy(*source, Framebuffer(), _width, _height);
}

std::vector<uint8_t> RenderTarget::ReadBlock(int x, int y, int width, int height) {
  if (!Framebuffer() || width < 1 || height < 1) return {};
  std::vector<uint8_t> pixels(static_cast<size_t>(width) * static_cast<size_t>(height) * 4);
  int left = std::max(x, 0), right = std::min(x + width, _width);
  int bottom = std::max(y, 0), top = std::min(y + height, _height);
  // Wholly outside: zeros of the full size, unlike the empty result above.
  if (left >= right || bottom >= top) return pixels;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, Framebuffer());
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  // Rows stay a whole block apart in memory even when fewer texels are read from each.
  glPixelStorei(GL_PACK_ROW_LENGTH, width);
  // With x = -2, y = 0 and a width of 8, reading starts at column 0, so the first texel goes 8
  // bytes into the row and the two before it stay zero.
  auto offset = (static_cast<size_t>(bottom - y) * static_cast<size_t>(width) +
                 static_cast<size_t>(left - x)) *
                4;
  glReadPixels(left, bottom, right - left, top - bottom, GL_RGBA, GL_UNSIGNED_BYTE,
               pixels.data() + offset);
  // Back to the default, or ReadPixels would space its rows by this width.
  glPixelStorei(GL_PACK_ROW_LENGTH, 0);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
  return pixels;
}
