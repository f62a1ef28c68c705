#pragma once

#include <algorithm>
#include <array>
#include <vector>

#include "engine/render/blending.h"
#include "engine/render/canvas_drawing.h"
#include "engine/render/material_prepared.h"

class Mesh;

// A part of a mesh, a patch or a part of a canvas, as one pass of its shader shows it.
struct DrawItem {
  enum Flag : uint8_t {
    Mirrored = 1,
    Prepass = 2,    // a piece of something transparent: the depth of all pieces is drawn first,
                    // so that none shows through another
    Mergeable = 4,  // can share a call with items that look alike
  };

  unsigned array = 0;    // 0: that of the patches
  Mesh* mesh = nullptr;  // none: a patch or a canvas
  int subMesh = 0;
  int firstIndex = 0, indexCount = 0;
  bool longIndices = true;
  const CanvasPicture::Batch* batch = nullptr;
  Texture* texture = nullptr;
  const Material* material = nullptr;
  uint64_t kin = 0;  // of the material
  Shader::Code::Pass* pass = nullptr;
  Shader::Code::Program* program = nullptr;
  const PropertyBlock* block = nullptr;
  std::array<Vec4, 3> rows;              // of its matrix
  int body = -1;                         // the place of its parts among DrawContent::bodies
  int firstMatrix = 0, matrixCount = 0;  // of a MeshBatch, in DrawContent::matrices
  uint8_t flags = 0;
  uint8_t sourceBlend = BlendFactor::One, targetBlend = BlendFactor::Zero;
  bool depthWrite = true;
  int firstInstance = 0;

  bool Is(Flag flag) const { return flags & flag; }
  int Instances() const { return std::max(1, matrixCount); }
};

// When an item is drawn: the lowest key first.
struct DrawOrder {
  uint64_t key;
  uint32_t item;
};

enum class DrawPurpose { Picture, Shadows, Screen };

// What one picture shows, on its way to the graphics device.
struct DrawContent {
  static constexpr size_t kBodyVectors = 192;  // 64 parts of three rows

  DrawPurpose purpose = DrawPurpose::Picture;
  bool marksPictures = false;
  std::vector<DrawItem> items;
  std::vector<DrawOrder> opaque, transparent;
  std::vector<Vec4> bodies;  // kBodyVectors for each
  std::vector<Mat4> matrices;
  std::vector<CanvasVertex> patchVertices;
  std::vector<uint32_t> patchIndices;
};

inline std::array<Vec4, 3> RowsOf(const Mat4& m) {
  return {Vec4(m[0][0], m[1][0], m[2][0], m[3][0]), Vec4(m[0][1], m[1][1], m[2][1], m[3][1]),
          Vec4(m[0][2], m[1][2], m[2][2], m[3][2])};
}
