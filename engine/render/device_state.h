#pragma once

#include <array>

#include "engine/render/shader_code.h"
#include "engine/render/texture.h"

// The state last set on the graphics device, so that nothing is set twice.
class DeviceState {
 public:
  void UseProgram(unsigned program);
  void UseArray(unsigned array);
  void UseTexture(size_t unit, Texture& texture, bool asSeen);
  void UseBody(unsigned buffer, int body);
  void SetFaces(Cull cull, bool isMirrored);
  void SetDepth(bool test, bool write);
  // With isMarked the target's alpha drops where something is drawn.
  void SetBlend(int source, int target, bool isMarked = false);

 private:
  unsigned _program = 0, _array = 0;
  std::array<const Texture*, 16> _textures{};
  int _body = -1, _cull = -1, _isMirrored = -1;  // -1: nothing yet
  int _depthTest = -1, _depthWrite = -1;
  int _source = -1, _target = -1, _isMarked = -1;
};
