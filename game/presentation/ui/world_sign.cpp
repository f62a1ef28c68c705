#include "game/presentation/ui/world_sign.h"

#include <algorithm>

#include "engine/core/type_registry.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"

namespace Game {

REGISTER_TYPE(World_Sign, "Game.World_Sign", Component);

// Shares of the picture's height and width: where a sign is gone, and where it is fully visible.
// Each is compared with the edge of the sign on that side.
constexpr Vec2 kBelowTheBars{0.835f, 0.82f}, kAboveTheControls{0.24f, 0.3f};
constexpr Vec2 kBesideTheButtons{0.075f, 0.095f};  // from either side

void World_Sign::Describe(Fields& fields) {
  fields("_near", _near);
  fields("_far", _far);
}

static float ShareWithin(float value, const Vec2& range) {
  return std::clamp((value - range.x) / (range.y - range.x), 0.0f, 1.0f);
}

// How far it is from the bars and controls along the picture's edges.
static float RoomInPicture(const RectTransform& rect, const Camera& camera) {
  const Vec3 place = rect.Position();
  const Vec3 aside =
      camera.GetTransform().Right() * rect.WorldScale().x * (rect.LocalRect().width / 2);
  const Vec3 up = camera.GetTransform().Up() * rect.WorldScale().y * (rect.LocalRect().height / 2);
  const float left = camera.WorldToViewport(place - aside).x,
              right = camera.WorldToViewport(place + aside).x;
  return std::min({ShareWithin(camera.WorldToViewport(place + up).y, kBelowTheBars),
                   ShareWithin(camera.WorldToViewport(place - up).y, kAboveTheControls),
                   ShareWithin(std::min(left, 1 - right), kBesideTheButtons)});
}

void World_Sign::OnLateUpdate() {
  const Ref<Camera> camera = Camera::Main();
  const RectTransform* rect = GetRect();
  if (!camera || !rect) return;
  const Vec3 way = rect->Position() - camera->GetTransform().Position();
  const float distance = glm::length(way) - MetresZoomedOut();
  const bool isSeenFromBehind = glm::dot(way, rect->Forward()) < 0;
  float alpha =
      isSeenFromBehind ? 0 : std::min(ShareWithin(distance, _near), ShareWithin(distance, _far));
  if (alpha > 0) alpha = std::min(alpha, RoomInPicture(*rect, *camera));
  if (alpha == _alpha) return;
  _alpha = alpha;
  for (const Ref<Graphic>& part : _parts) {
    if (!part) continue;
    part->SetAlpha(alpha);
    part->SetEnabled(alpha > 0);
  }
}

}  // namespace Game
