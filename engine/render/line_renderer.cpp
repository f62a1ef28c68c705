/*
 * Keeps the points of a line and hands them to Ribbon in world space when a picture is drawn.
 * Setters for what the bounds depend on call BoundsChanged.
 */
#include "engine/render/line_renderer.h"

#include <algorithm>

#include "engine/core/type_registry.h"
#include "engine/render/ribbon.h"

REGISTER_TYPE(LineRenderer, "LineRenderer", Renderer);

void LineRenderer::SetPoints(std::vector<Vec3> points) {
  _points = std::move(points);
  BoundsChanged();
}

void LineRenderer::SetUsesWorldSpace(bool on) {
  _worldSpace = on;
  BoundsChanged();
}

void LineRenderer::SetWidth(float width) {
  _width = width;
  BoundsChanged();
}

Bounds LineRenderer::LocalBounds() const {
  if (_points.empty()) return {};
  Bounds bounds{_points[0], {0, 0, 0}};
  for (const Vec3& point : _points) bounds.Encapsulate(point);
  // Half the width is added on all axes because the ribbon may turn any way: a width of 0.1 adds
  // 0.05.
  bounds.extents += Vec3(_width * 0.5f);
  return bounds;
}

Bounds LineRenderer::WorldBounds() const {
  // Points in world space must not be moved by the object's transform again.
  return _worldSpace ? LocalBounds() : Renderer::WorldBounds();
}

void LineRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("points", _points);
  fields("worldSpace", _worldSpace);
  fields("loop", _loop);
  fields("flat", _flat);
  fields("width", _width);
  fields("widthCurve", _widthCurve);
  fields("startColor", _startColor);
  fields("endColor", _endColor);
  fields("textureRepeat", _textureRepeat);
}

void LineRenderer::Collect(DrawList& list) {
  if (list.IsForShadows()) return;
  // Works on a copy, so that _points stay in the object's space for the next picture.
  _placed = _points;
  if (!_worldSpace)
    for (Vec3& point : _placed) point = GetTransform().PointToWorld(point);
  Ribbon{_placed, {}, _loop, _flat, _width, &_widthCurve, _startColor, _endColor, _textureRepeat}
      .Draw(*this, list);
}
