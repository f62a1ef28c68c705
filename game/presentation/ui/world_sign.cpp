#include "game/presentation/ui/world_sign.h"

#include <algorithm>

#include "engine/core/type_registry.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"

namespace Game {

REGISTER_TYPE(World_Sign, "Game.World_Sign", Component);

// Shares of the picture's height and width: gone, whole.
constexpr Vec2 kBelowTheBars{0.88f, 0.865f}, kAboveTheControls{0.28f, 0.36f};
constexpr Vec2 kBesideTheButtons{0.07f, 0.17f};  // from either side

void World_Sign::Describe(Fields& fields) {
  fields("_near", _near);
  fields("_far", _far);
}

void World_Sign::OnLateUpdate() {
  Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Vec3 place = GetTransform().Position(), way = place - camera->GetTransform().Position();
  const float distance = glm::length(way);
  const Vec3 seen = camera->WorldToViewport(place);
  auto share = [](float value, const Vec2& range) {
    return std::clamp((value - range.x) / (range.y - range.x), 0.0f, 1.0f);
  };
  bool isSeenFromBehind = glm::dot(way, GetTransform().Forward()) < 0;
  float alpha = isSeenFromBehind
                    ? 0
                    : std::min({share(distance, _near), share(distance, _far),
                                share(seen.y, kBelowTheBars), share(seen.y, kAboveTheControls),
                                share(std::min(seen.x, 1 - seen.x), kBesideTheButtons)});
  if (alpha == _alpha) return;
  _alpha = alpha;
  for (const Ref<Graphic>& part : _parts) {
    if (!part) continue;
    part->SetAlpha(alpha);
    part->SetEnabled(alpha > 0);
  }
}

}  // namespace Game
