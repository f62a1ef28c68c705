#pragma once

#include <deque>

#include "engine/core/curve.h"
#include "engine/render/renderer.h"

// The ribbon a moving object leaves behind, in game time.
class TrailRenderer : public Renderer {
 public:
  float Lifetime() const { return _lifetime; }  // seconds until a place on the trail is gone
  void SetLifetime(float seconds) { _lifetime = seconds; }
  float WidthMultiplier() const { return _widthMultiplier; }
  void SetWidthMultiplier(float width) { _widthMultiplier = width; }
  // From the object to the tail.
  void SetWidthCurve(Curve curve) { _widthCurve = std::move(curve); }
  void SetColors(const Color& start, const Color& end) { _startColor = start, _endColor = end; }
  void SetNear(const Vec2& near) { _near = near; }  // as in Ribbon
  bool IsEmitting() const { return _emitting; }
  void Clear() { _points.clear(); }

  Bounds LocalBounds() const override;
  Bounds WorldBounds() const override;
  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void Collect(DrawList& list) override;

  void Advance();  // the engine does it once a frame

 private:
  struct Point {
    Vec3 position;
    double time;
  };
  float _lifetime = 1, _widthMultiplier = 0.3f, _pointDistance = 0.1f;
  Curve _widthCurve = Curve::Linear(0, 1, 1, 0);
  Color _startColor = Color::White, _endColor = Color::White.WithAlpha(0);
  Vec2 _near{0, 0};
  bool _emitting = true;
  std::deque<Point> _points;  // the newest first
  std::vector<Vec3> _placed;  // while it is drawn
  std::vector<float> _shares;
};
