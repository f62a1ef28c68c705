#include "game/presentation/ui/world_sign.h"

#include <algorithm>

#include "engine/core/type_registry.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"

namespace Game {

REGISTER_TYPE(World_Sign, "Game.World_Sign", Component);

void World_Sign::Describe(Fields& fields) {
  fields("_near", _near);
  fields("_far", _far);
}

void World_Sign::OnLateUpdate() {
  Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  Vec3 way = GetTransform().Position() - camera->GetTransform().Position();
  float distance = glm::length(way);
  auto share = [distance](const Vec2& range) {
    return std::clamp((distance - range.x) / (range.y - range.x), 0.0f, 1.0f);
  };
  bool isSeenFromBehind = glm::dot(way, GetTransform().Forward()) < 0;
  float alpha = isSeenFromBehind ? 0 : std::min(share(_near), share(_far));
  if (alpha == _alpha) return;
  _alpha = alpha;
  for (const Ref<Graphic>& part : _parts) {
    if (!part) continue;
    part->SetAlpha(alpha);
    part->SetEnabled(alpha > 0);
  }
}

}  // namespace Game
