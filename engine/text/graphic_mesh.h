/*
 * Collects the corners of one graphic in a flat list and cuts that list into parts by texture and
 * material. Use picks the part that the next boxes belong to, and Add and AddBox write into it. So
 * Use has to come before the first box after a Clear.
 */
#pragma once

#include <array>
#include <vector>

#include "engine/render/canvas_drawing.h"

// The finished look of one graphic, around its own pivot: four corners a piece.
class GraphicMesh {
 public:
  // Neighbours that share a texture and a material.
  struct Part {
    Shared<Texture> texture;
    Shared<Material> material;
    int firstVertex = 0, vertexCount = 0;
  };

  std::vector<CanvasVertex> vertices;
  std::vector<Part> parts;

  void Clear() {
    vertices.clear();
    parts.clear();
  }

  void Use(const Shared<Texture>& texture, const Shared<Material>& material) {
    // Only the last part can be continued, which keeps the order of the boxes: textures A, B, A
    // make three parts.
    if (!parts.empty() && parts.back().texture == texture && parts.back().material == material)
      return;
    parts.push_back({texture, material, static_cast<int>(vertices.size()), 0});
  }

  void Add(const std::array<CanvasVertex, 4>& corners) {
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    parts.back().vertexCount += 4;
  }

  void AddBox(const Rect& box, const Rect& uv, uint32_t color) {
    // The corners run from bottom left by top left and top right to bottom right.
    float right = box.x + box.width, top = box.y + box.height;
    float u = uv.x + uv.width, v = uv.y + uv.height;
    Add({CanvasVertex{{box.x, box.y, 0}, {uv.x, uv.y}, color},
         CanvasVertex{{box.x, top, 0}, {uv.x, v}, color},
         CanvasVertex{{right, top, 0}, {u, v}, color},
         CanvasVertex{{right, box.y, 0}, {u, uv.y}, color}});
  }
};
