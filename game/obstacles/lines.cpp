/*
 * Draws lines between two transforms. One kind reads its ends every update and follows them; the
 * other measures the distance once at the start and lays a straight line of that length along its
 * local x axis.
 */
#include "game/obstacles/lines.h"

#include "engine/core/type_registry.h"
#include "engine/render/material.h"

namespace Game {

REGISTER_TYPE(Line, "Game.Line", Component);
REGISTER_TYPE(Animated_Arrow, "Game.Animated_Arrow", Component);

void Line::Describe(Fields& fields) {
  fields("_lineRenderer", _lineRenderer);
  fields("_start", _start);
  fields("_end", _end);
  fields("_offsetStart", _offsetStart);
  fields("_offsetEnd", _offsetEnd);
}

void Line::Set(const Ref<Transform>& start, const Ref<Transform>& end, const Vec3& offsetStart,
               const Vec3& offsetEnd) {
  _start = start;
  _end = end;
  _offsetStart = offsetStart;
  _offsetEnd = offsetEnd;
  // Places the line at once, so a freshly cloned one doesn't show its template's points until the
  // next update.
  OnUpdate();
}

void Line::OnUpdate() {
  // If either end is missing, the line keeps its last points.
  if (_start && _end)
    _lineRenderer->SetPoints({_start->Position() + _offsetStart, _end->Position() + _offsetEnd});
}

void Animated_Arrow::Describe(Fields& fields) {
  fields("_lineRenderer", _lineRenderer);
  fields("_pointStart", _pointStart);
  fields("_pointEnd", _pointEnd);
}

void Animated_Arrow::OnStart() {
  if (!_lineRenderer || !_pointStart || !_pointEnd) return;
  float length = glm::distance(_pointStart->Position(), _pointEnd->Position()) /
                 _lineRenderer->GetTransform().WorldScale().x;
  if (Shared<Material> look = _lineRenderer->SharedMaterial()) {
    // The length belongs to this arrow alone. Written to the shared material, it would change the
    // other users of that material too.
    look = Material::Copy(look);
    look->SetFloat(ShaderProperty::Id("_Length"), length);
    _lineRenderer->SetSharedMaterial(look);
  }
  float scale = GetTransform().WorldScale().x;
  // The points below are local, starting at the object's own origin. A scale of zero or less is
  // replaced by 1 to avoid dividing by it.
  _lineRenderer->SetUsesWorldSpace(false);
  _lineRenderer->SetPoints({Vec3(0), {length / (scale > 0 ? scale : 1), 0, 0}});
}

}  // namespace Game
