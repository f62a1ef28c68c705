/*
 * Picks the level of an object to draw from its apparent height. RecalculateBounds measures the
 * renderers in the world and stores size and centre without the object's own scale and place.
 * LevelFor applies the transform as it stands at that moment, so moving or scaling the whole
 * object needs no new measurement.
 */
#include "engine/render/detail_group.h"

#include <algorithm>

#include "engine/core/type_registry.h"
#include "engine/render/pipeline_settings.h"
#include "engine/render/render_world.h"

REGISTER_TYPE(DetailGroup, "DetailGroup", Component);

void DetailGroup::Level::Describe(Fields& fields) {
  fields("threshold", threshold);
  fields("renderers", renderers);
}

void DetailGroup::SetLevels(std::vector<Level> levels) { _levels = std::move(levels); }

void DetailGroup::RecalculateBounds() {
  bool any = false;
  Bounds bounds;
  for (const Level& level : _levels)
    for (const Ref<Renderer>& renderer : level.renderers) {
      if (!renderer) continue;
      if (any)
        bounds.Encapsulate(renderer->WorldBounds());
      else
        bounds = renderer->WorldBounds();
      any = true;
    }
  // Without any renderer the earlier size and centre stay.
  if (!any) return;
  Vec3 scale = glm::abs(GetTransform().WorldScale());
  // The lower limit avoids a division by zero. Six metres at scale 3 are stored as 2, which
  // LevelFor multiplies by the scale again.
  float largest = std::max({scale.x, scale.y, scale.z, 1e-6f});
  Vec3 size = bounds.Size();
  _size = std::max({size.x, size.y, size.z}) / largest;
  _center = GetTransform().PointToLocal(bounds.center);
}

int DetailGroup::LevelFor(const Vec3& viewer, float fieldOfView) const {
  Vec3 scale = glm::abs(GetTransform().WorldScale());
  float size = _size * std::max({scale.x, scale.y, scale.z}) * Quality::DetailBias();
  float distance = glm::length(GetTransform().PointToWorld(_center) - viewer);
  // Stays infinite for an orthographic camera or a viewer right at the centre, which selects level
  // 0. Otherwise size 2 at 5 metres and 90 degrees gives 2 / (2 * 5 * 1) = 0.2.
  float height = std::numeric_limits<float>::infinity();
  if (fieldOfView > 0 && distance > 0)  // distance means nothing to an orthographic camera
    height = size / (2 * distance * std::tan(fieldOfView * kDegreesToRadians / 2));
  // Thresholds have to descend, as the first one reached wins: with 0.5 and 0.15, a height of 0.2
  // gives level 1.
  for (size_t i = 0; i < _levels.size(); ++i)
    if (height >= _levels[i].threshold) return static_cast<int>(i);
  return -1;
}

void DetailGroup::Describe(Fields& fields) {
  fields("levels", _levels);
  fields("size", _size);
  fields("center", _center);
}
void DetailGroup::OnEnable() { RenderWorld::Join(RenderWorld::All().detailGroups, this); }
void DetailGroup::OnDisable() { RenderWorld::Leave(RenderWorld::All().detailGroups, this); }
