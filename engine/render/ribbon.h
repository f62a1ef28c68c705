#pragma once

#include <functional>
#include <span>

#include "engine/core/curve.h"
#include "engine/render/draw_list.h"

// A band along points: lines and trails.
struct Ribbon {
  std::span<const Vec3> points;   // in the world
  std::span<const float> shares;  // 0 to 1 for each point; empty: by length
  bool loop = false;
  bool flat = false;  // as on the ground; otherwise it turns its width to the viewer
  float width = 0.1f;
  const Curve* widthCurve = nullptr;
  Color startColor, endColor;
  float textureRepeat = 0;  // a metre; 0 stretches the texture
  Vec2 near{0, 0};  // metres from the viewer: where it is gone, and where it has its full width
  float point = 0;  // metres of its end that run to a point

  void Draw(const Renderer& renderer, DrawList& list) const;
};
