#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/maths.h"
#include "engine/render/material.h"

struct CanvasVertex {
  Vec3 position{0, 0, 0};
  Vec2 uv{0, 0};
  uint32_t color = 0xFFFFFFFF;  // as seen, see PackColor
  Vec2 extra{0, 0};             // free for the material: text keeps its boldness and size here
};

// Red in the lowest byte.
inline uint32_t PackColor(const Color& color) {
  auto byte = [](float value) { return static_cast<uint32_t>(Clamp01(value) * 255 + 0.5f); };
  return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

// Writes two triangles for each four vertices, the corners of a rectangle. Returns where it ended.
inline uint32_t* WriteRectangles(uint32_t* to, uint32_t firstVertex, size_t vertexCount) {
  for (uint32_t first = firstVertex, end = first + static_cast<uint32_t>(vertexCount); first < end;
       first += 4)
    for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) *to++ = first + corner;
  return to;
}

// Flat triangles that canvases and texts hand over for drawing. They stay on the graphics device
// until they change, so an idle picture costs its few calls and nothing else. Without a device
// all of it is accepted and nothing is drawn.
//
// On the screen: over every camera, by order, blended in plain 8-bit values; positions times the
// matrix are pixels from the lower left.
// In the world: among the transparent things of each camera, by distance, hidden by what stands
// before it.
class CanvasPicture {
 public:
  enum class Place { Screen, World };

  // One draw call. Neighbours with equal looks are best put into one batch.
  struct Batch {
    int firstIndex = 0, indexCount = 0;
    Shared<Texture> texture;    // none: white
    Shared<Material> material;  // none: "UI/Image"; its "_MainTex" is the texture above
    bool clipped = false;
    Rect clip;  // in the space of the positions
  };

  explicit CanvasPicture(Place place);
  ~CanvasPicture();
  CanvasPicture(const CanvasPicture&) = delete;
  CanvasPicture& operator=(const CanvasPicture&) = delete;

  std::vector<CanvasVertex> vertices;
  std::vector<uint32_t> indices;  // any winding, both sides show
  std::vector<Batch> batches;
  void Changed() { _changed = true; }  // after writing to vertices or indices

  void SetShown(bool shown) { _shown = shown; }
  bool IsShown() const { return _shown; }
  void SetMatrix(const Mat4& matrix) { _matrix = matrix; }

  // On the screen lower orders are drawn first, equal ones in the order they were made. In the
  // world the order decides between pictures at the same distance.
  void SetOrder(int64_t order) { _order = order; }

  // In the world only:
  void SetLayer(int layer) { _layer = layer; }
  void SetBillboard(bool on) { _billboard = on; }  // turns around its own middle to the camera

 private:
  friend class DrawList;
  friend class RenderWorld;
  struct Device;
  unsigned ArrayOnDevice();  // with everything sent that has changed

  Place _place;
  bool _changed = true, _shown = true, _billboard = false;
  Mat4 _matrix{1.0f};
  int64_t _order = 0;
  int _layer = 0;
  Bounds _bounds;  // of the vertices
  uint64_t _made;
  std::unique_ptr<Device> _device;
};
