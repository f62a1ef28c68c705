#pragma once

#include "engine/render/line_renderer.h"

namespace Game {

// Draws a line between two things and follows them.
class Line : public Component {
 public:
  void Set(const Ref<Transform>& start, const Ref<Transform>& end, const Vec3& offsetStart = {},
           const Vec3& offsetEnd = {});

  void Describe(Fields& fields) override;
  void OnUpdate() override;

 private:
  Ref<LineRenderer> _lineRenderer;
  Ref<Transform> _start, _end;
  Vec3 _offsetStart{0, 0, 0}, _offsetEnd{0, 0, 0};
};

// A line of running arrows between two points that stay where they are. It runs along its own x
// axis, and passes its length to its material.
class Animated_Arrow : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  Ref<LineRenderer> _lineRenderer;
  Ref<Transform> _pointStart, _pointEnd;
};

}  // namespace Game
