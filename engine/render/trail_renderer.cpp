/*
 * Remembers where an object has been and draws that path as a ribbon that ages from the object to
 * the tail. Advance adds places at the front of _points and drops expired ones from the back;
 * Collect turns what is left into positions and ages from 0 to 1 for a Ribbon. Both read
 * Clock::Time.
 */
#include "engine/render/trail_renderer.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/render/render_world.h"
#include "engine/render/ribbon.h"

REGISTER_TYPE(TrailRenderer, "TrailRenderer", Renderer);

// A young trail is as wide at its end as at its start, so its end narrows by length, too.
static constexpr float kPoint = 3;  // widths

Bounds TrailRenderer::LocalBounds() const {
  Bounds bounds = WorldBounds();
  bounds.center = GetTransform().PointToLocal(bounds.center);
  return bounds;
}

Bounds TrailRenderer::WorldBounds() const {
  // Starting from the object itself gives an empty trail bounds, too, and covers the piece that
  // Collect draws up to the object.
  Bounds bounds{GetTransform().Position(), {0, 0, 0}};
  for (const Point& point : _points) bounds.Encapsulate(point.position);
  bounds.extents += Vec3(_widthMultiplier * 0.5f);
  return bounds;
}

void TrailRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("lifetime", _lifetime);
  fields("width", _widthMultiplier);
  fields("pointDistance", _pointDistance);
  fields("widthCurve", _widthCurve);
  fields("startColor", _startColor);
  fields("endColor", _endColor);
  fields("near", _near);
  fields("emitting", _emitting);
}

void TrailRenderer::OnEnable() {
  Renderer::OnEnable();
  RenderWorld::Join(RenderWorld::All().trails, this);
}

void TrailRenderer::OnDisable() {
  Renderer::OnDisable();
  RenderWorld::Leave(RenderWorld::All().trails, this);
  // Without this, a trail that is enabled again would stretch from its old place to the new one.
  Clear();
}

void TrailRenderer::Advance() {
  double now = Clock::Time();
  Vec3 position = GetTransform().Position();
  // An object that stands still adds no second point while the first one lives, so its trail runs
  // out.
  if (_emitting &&
      (_points.empty() || glm::length(position - _points.front().position) >= _pointDistance))
    _points.push_front({position, now});
  // The oldest is at the back, so the loop can end at the first point that is young enough.
  while (!_points.empty() && now - _points.back().time > static_cast<double>(_lifetime))
    _points.pop_back();
  BoundsChanged();
}

void TrailRenderer::Collect(DrawList& list) {
  // A lifetime of 0 must not reach the division below.
  if (list.IsForShadows() || _points.empty() || _lifetime <= 0) return;
  _placed.clear();
  _shares.clear();
  double now = Clock::Time();
  // The newest point may lie almost _pointDistance behind; the object's present place closes that
  // gap.
  if (_emitting) {
    _placed.push_back(GetTransform().Position());
    _shares.push_back(0);
  }
  for (const Point& point : _points) {
    _placed.push_back(point.position);
    // With a lifetime of 2, a point 0.5 seconds old gets 0.25. Subtracting as double keeps small
    // ages exact late in a long game.
    _shares.push_back(Clamp01(static_cast<float>(now - point.time) / _lifetime));
  }
  Ribbon{.points = _placed,
         .shares = _shares,
         .width = _widthMultiplier,
         .widthCurve = &_widthCurve,
         .startColor = _startColor,
         .endColor = _endColor,
         .near = _near,
         .point = kPoint * _widthMultiplier}
      .Draw(*this, list);
}
