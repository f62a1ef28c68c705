#pragma once

#include "engine/core/curve.h"
#include "engine/render/renderer.h"

// A ribbon through points. It shows its width to the camera, or lies flat.
class LineRenderer : public Renderer {
 public:
  void SetPoints(std::vector<Vec3> points);
  void SetUsesWorldSpace(bool on);
  float Width() const { return _width; }
  void SetWidth(float width);
  void SetColors(const Color& start, const Color& end) { _startColor = start, _endColor = end; }
  void SetLoop(bool loop) { _loop = loop; }

  Bounds LocalBounds() const override;
  Bounds WorldBounds() const override;
  void Describe(Fields& fields) override;
  void Collect(DrawList& list) override;

 private:
  std::vector<Vec3> _points;
  bool _worldSpace = true, _loop = false, _flat = false;
  float _width = 0.1f;
  Curve _widthCurve = Curve::Constant(0, 1, 1);  // over the length, times the width
  Color _startColor = Color::White, _endColor = Color::White;
  float _textureRepeat = 0;   // times along a metre; 0 stretches the texture over the whole line
  std::vector<Vec3> _placed;  // in the world, while it is drawn
};
