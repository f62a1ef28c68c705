#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/maths.h"
#include "engine/render/gpu_object.h"

enum class TextureFilter { Point, Smooth };
enum class TextureWrap { Clamp, Repeat };

// A picture for the graphics device, from a .png or .jpg file or from code. (0, 0) is its lower
// left corner, and rows count from below.
class Texture : public Asset {
 public:
  struct Options {
    bool isColor = true;  // stored as seen and turned into linear light when read by a shader
    bool mips = true;
    TextureFilter filter = TextureFilter::Smooth;
    TextureWrap wrap = TextureWrap::Repeat;
  };

  static const Shared<Texture>& White();  // one white texel
  static const Shared<Texture>& Black();
  static const Shared<Texture>& Dot();  // round with a soft edge, white
  static const Shared<Texture>& Checkered();
  static Shared<Texture> StandIn() { return Checkered(); }  // for what is missing or broken

  int Width() const { return _width; }
  int Height() const { return _height; }
  const Options& Settings() const { return _options; }
  void SetWrap(TextureWrap wrap);

  // RGBA, 8 bits each. Pixels that are too large for the device, or not width x height x 4 bytes
  // long, are refused and logged, and the old content stays.
  bool SetPixels(int width, int height, std::span<const uint8_t> rgba, const Options& options);
  bool SetPixels(int width, int height, std::span<const uint8_t> rgba) {
    return SetPixels(width, height, rgba, Options());
  }
  // The same with texels that another thread makes until the picture is first drawn; without a
  // device they are never made. An empty result means that the picture is unreadable.
  bool SetPixelsLater(int width, int height, std::function<std::vector<uint8_t>()> make,
                      const Options& options);
  void SetUnreadable();  // says so in the log and becomes a checkered picture
  // One byte per texel, read as red. Used for the distance fields of letters.
  bool SetBytes(int width, int height, std::span<const uint8_t> bytes, const Options& options);
  // Replaces a block whose lower left corner is at x, y. Same kind of texels as before.
  bool SetBlock(int x, int y, int width, int height, std::span<const uint8_t> texels);
  std::vector<uint8_t> ReadPixels();  // RGBA; empty without a device

  // Only for the engine.
  unsigned Handle() const { return _object.Id(); }  // of the graphics device, 0 without one
  void BindTo(int unit, bool rawColors);            // raw: as stored, for plain 8-bit blending
  virtual bool IsPremultiplied() const { return false; }  // colours already carry their alpha

 protected:
  bool Accepts(int width, int height, int bytesPerTexel, size_t byteCount) const;
  void Make(int width, int height, int bytesPerTexel, const Options& options);
  void Receive();
  void SetCheckers();
  void Send(int x, int y, int width, int height, const uint8_t* texels);

  int _width = 0, _height = 0;
  int _bytesPerTexel = 4;
  Options _options;
  GpuObject _object;
  bool _rawColors = false;
  std::function<std::vector<uint8_t>()> _coming;  // texels that are being made
  bool _mipsAreOld = false;  // made when it is drawn: many pictures of a catalogue never are
};

// One row of texels that code writes directly and shaders read by number: no colour conversion,
// no mips, no blending between neighbours, no wrapping.
class PixelTexture : public Texture {
 public:
  enum class Format { Byte, Rgba };

  PixelTexture(int length, Format format);

  int Length() const { return _width; }
  // Stays valid as long as the texture lives, also across uploads.
  std::span<uint8_t> Texels() { return _texels; }
  template <class T>
  std::span<T> TexelsAs() {
    return {reinterpret_cast<T*>(_texels.data()), _texels.size() / sizeof(T)};
  }
  void Upload();  // shaders see what was written only after this

 private:
  std::vector<uint8_t> _texels;
};

// A texture that can be drawn into.
class RenderTarget : public Texture {
 public:
  enum class Storage {
    Color,   // 8 bits as seen, blended in linear light
    Plain,   // 8 bits, never converted
    Bright,  // linear light, also above white; Color where the device lacks it
  };

  RenderTarget(int width, int height, bool withDepth = true, Storage storage = Storage::Color);

  void Resize(int width, int height);
  void CopyFrom(const Shared<Texture>& source);  // scaled to fill it
  // RGBA of a block counted from the lower left; what lies outside reads as zero.
  std::vector<uint8_t> ReadBlock(int x, int y, int width, int height);

  unsigned Framebuffer() const { return _framebuffer.Id(); }
  unsigned DepthHandle() const { return _depth.Id(); }
  bool IsPremultiplied() const override { return true; }

 private:
  GpuObject _framebuffer, _depth;
  bool _withDepth;
  Storage _storage;
};
