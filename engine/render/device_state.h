#pragma once

#include <array>

#include "engine/render/shader_code.h"
#include "engine/render/texture.h"

// What the graphics device was last told in a drawing, so that it hears nothing twice.
class DeviceState {
 public:
  void UseProgram(unsigned program);
  void UseArray(unsigned array);
  void UseTexture(size_t unit, Texture& texture, bool asSeen);
  void UseBody(unsigned buffer, int body);
  void SetFaces(Cull cull, bool isMirrored);
  void SetDepth(bool test, bool write);
  // Marked pixels lose their alpha.
  void SetBlend(int source, int target, bool isMarked = false);

 private:
  unsigned _program = 0, _array = 0;
  std::array<const Texture*, 16> _textures{};
  int _body = -1, _cull = -1, _isMirrored = -1;  // -1: nothing yet
  int _depthTest = -1, _depthWrite = -1;
  int _source = -1, _target = -1, _isMarked = -1;
};
