#pragma once

#include "engine/render/texture.h"

namespace Game {

struct Rgba8 {
  uint8_t r = 0, g = 0, b = 0, a = 0;

  static Rgba8 From(const Color& color) {
    auto byte = [](float value) { return static_cast<uint8_t>(RoundToEven(Clamp01(value) * 255)); };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
  }
  bool operator==(const Rgba8&) const = default;
};

// One texel per key, which the key shader reads by the key's number. All changes of a frame are
// uploaded at once.
template <class T>
class Keyboard_Index_Texture {
 public:
  void CreateOrResizeAndClear(int width) {
    width = std::max(1, width);
    if (_texture && _texture->Length() == width) {
      std::ranges::fill(_raw, T{});
      _texture->Upload();
    } else {
      constexpr bool kIsByte = sizeof(T) == 1;
      _texture = Shared<PixelTexture>::Make(
          width, kIsByte ? PixelTexture::Format::Byte : PixelTexture::Format::Rgba);
      _raw = _texture->TexelsAs<T>();
    }
    _dirty = false;
  }
  void Destroy() {
    _texture = nullptr;
    _raw = {};
  }

  bool IsCreated() const { return !_raw.empty(); }
  int Length() const { return static_cast<int>(_raw.size()); }
  const Shared<PixelTexture>& Texture() const { return _texture; }

  const T& operator[](int key) const { return _raw[static_cast<size_t>(key)]; }
  void Set(int key, const T& value) {
    T& texel = _raw[static_cast<size_t>(key)];
    if (texel == value) return;
    texel = value;
    _dirty = true;
  }

  bool IsDirty() const { return _dirty; }
  void ApplyIfDirty() {
    if (!_dirty || !_texture) return;
    _texture->Upload();
    _dirty = false;
  }

 private:
  Shared<PixelTexture> _texture;
  std::span<T> _raw;
  bool _dirty = false;
};

}  // namespace Game
