#pragma once

#include <array>

#include "engine/render/material.h"
#include "engine/render/shader_code.h"

// Converts one part of a colour, as seen, to linear light.
float ToLight(float seen);
float ToSeen(float light);

// A value as the shader takes it; without an entry, the shader's default.
Vec4 ForShader(const Shader::Property& property, const PropertyBlock::Entry* entry);

struct Material::Prepared {
  uint32_t version = 0, globalKeywords = 0;
  uint32_t keywords = 0;
  int queue = 2000;
  int sourceBlend = 1, targetBlend = 0;
  bool depthWrite = true;
  std::vector<uint8_t> passes;  // which are on
  std::array<Vec4, 5> instanceValues{};
  uint64_t kin = 0;  // equal for materials that differ only in values that instances have

  // How opaque it is, for shaders that blend by themselves.
  int colorProperty = -1, alphaProperty = -1;
  float colorAlpha = 1, alpha = 1;
  float Opacity(const PropertyBlock& block) const {
    float color = colorAlpha, own = alpha;
    for (const PropertyBlock::Entry& entry : block.Entries()) {
      if (entry.id == colorProperty) color = entry.value.w;
      if (entry.id == alphaProperty) own = entry.value.x;
    }
    return color * own;
  }
};
