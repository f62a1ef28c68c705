/*
 * Keeps a picture's triangles on the graphics device and sends them again only after a change. A
 * picture joins the render world when made and leaves it when destroyed. ArrayOnDevice does the
 * rest: for a changed picture it works out the bounds anew, creates the device objects on first
 * use, uploads both lists and returns the array to draw with.
 */
#include "engine/render/canvas_drawing.h"

#include "engine/core/run_static.h"
#include "engine/render/draw_calls.h"
#include "engine/render/render_world.h"

namespace {
RunStatic<uint64_t> s_picturesMade;
}

struct CanvasPicture::Device {
  GpuObject vertices, indices, array;
};

CanvasPicture::CanvasPicture(Place place)
    : _place(place), _made(++*s_picturesMade), _device(std::make_unique<Device>()) {
  RenderWorld::Join(RenderWorld::All().pictures, this);
}

CanvasPicture::~CanvasPicture() { RenderWorld::Leave(RenderWorld::All().pictures, this); }

unsigned CanvasPicture::ArrayOnDevice() {
  if (_changed) {
    _changed = false;
    if (vertices.empty()) {
      _bounds = {};
    } else {
      Vec3 min = vertices[0].position, max = min;
      for (const CanvasVertex& vertex : vertices) {
        min = glm::min(min, vertex.position);
        max = glm::max(max, vertex.position);
      }
      _bounds = Bounds::FromMinMax(min, max);
    }
    // The bounds are worked out before this, so they are current without a device too.
    if (!Gpu::IsThere()) return 0;
    Device& device = *_device;
    if (!device.array) {
      device.vertices = GpuObject(GpuObject::Kind::Buffer);
      device.indices = GpuObject(GpuObject::Kind::Buffer);
      device.array = MakeCanvasArray(device.vertices, device.indices);
    }
    // An index buffer is bound to whichever array is bound, so an array left over here would lose
    // its own indices.
    glBindVertexArray(0);
    auto send = [](GpuObject& buffer, unsigned kind, const void* data, size_t bytes) {
      glBindBuffer(kind, buffer.Id());
      glBufferData(kind, static_cast<GLsizeiptr>(bytes), data, GL_DYNAMIC_DRAW);
      buffer.SetBytes(static_cast<int64_t>(bytes));
    };
    send(device.vertices, GL_ARRAY_BUFFER, vertices.data(), vertices.size() * sizeof(CanvasVertex));
    send(device.indices, GL_ELEMENT_ARRAY_BUFFER, indices.data(),
         indices.size() * sizeof(uint32_t));
  }
  // An emptied picture keeps its array but answers 0.
  return vertices.empty() ? 0 : _device->array.Id();
}
