#pragma once

#include <cstdint>
#include <utility>

// Owns one object of the graphics device and counts it. An object that outlives its device
// reads as 0, so that its owner makes a new one.
class GpuObject {
 public:
  enum class Kind : uint8_t {
    None,
    Buffer,
    Texture,
    Framebuffer,
    Renderbuffer,
    VertexArray,
    Program
  };

  GpuObject() = default;
  explicit GpuObject(Kind kind);  // stays 0 without a device
  GpuObject(GpuObject&& other) noexcept { *this = std::move(other); }
  GpuObject& operator=(GpuObject&& other) noexcept {
    std::swap(_id, other._id);
    std::swap(_device, other._device);
    std::swap(_bytes, other._bytes);
    std::swap(_kind, other._kind);
    return *this;
  }
  ~GpuObject() { Free(); }

  unsigned Id() const;
  explicit operator bool() const { return Id() != 0; }
  void Free();
  void SetBytes(int64_t bytes);  // what it holds, for the statistics

 private:
  unsigned _id = 0;
  int _device = 0;
  int64_t _bytes = 0;
  Kind _kind = Kind::None;
};
