#pragma once

#include <span>

#include "engine/render/device_state.h"
#include "engine/render/draw_item.h"

// Hands content over to the graphics device and draws it in as few calls as possible.
class DrawCalls {
 public:
  void Send(DrawContent& content);  // once, before anything of it is drawn
  void Draw(const DrawContent& content, const std::vector<DrawOrder>& orders);

 private:
  using Orders = std::span<const DrawOrder>;

  void AppendInstances(DrawItem& item, const std::vector<Mat4>& matrices);
  const DrawItem& ItemOf(const DrawOrder& order) const { return _content->items[order.item]; }
  size_t LikeTheFirst(Orders orders) const;
  size_t PiecesOfTheFirst(Orders orders) const;
  void DrawAlike(Orders orders);
  void DrawPieces(Orders orders);

  void Apply(const DrawItem& item);
  void SetUniforms(const DrawItem& item);
  void UseTextures(const DrawItem& item);
  void ReadInstancesFrom(int first, int valueSlots);
  void SetDepth(const DrawItem& item, bool writes);
  void Call(const DrawItem& item, int instances);

  const DrawContent* _content = nullptr;  // while it is drawn
  DeviceState _device;
  std::vector<Vec4> _instances;  // eight for each: three rows, five values
  int _verticesHeldBack = 0;     // since the last flush
  GpuObject _instanceBuffer, _bodyBuffer, _patchVertices, _patchIndices, _patchArray;
};

// A vertex array for CanvasVertex, reading from these buffers.
GpuObject MakeCanvasArray(const GpuObject& vertices, const GpuObject& indices);
