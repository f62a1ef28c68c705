#include "game/presentation/ui/world_sign.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/camera.h"
#include "engine/render/window.h"
#include "engine/scene/scene_object.h"

namespace Game {

REGISTER_TYPE(World_Sign, "Game.World_Sign", Component);
REGISTER_TYPE(World_Sign_Cover, "Game.World_Sign_Cover", Component);

// Shares of the picture's height and width: where a sign is gone, and where it is fully visible.
// Each is compared with the edge of the sign on that side.
constexpr Vec2 kBelowTheBars{0.835f, 0.82f}, kAboveTheControls{0.24f, 0.3f};
constexpr Vec2 kBesideTheButtons{0.075f, 0.095f};  // from either side

// How long a sign takes to return when it was covered, in seconds. If it returned at once, it would
// flicker behind a row of signs, and at the bars whenever the player jumps.
constexpr float kReturns = 0.8f;

static RunStatic<std::vector<Ref<World_Sign>>> s_signs;
static RunStatic<std::vector<Ref<World_Sign_Cover>>> s_covers;

void World_Sign::OnEnable() { s_signs->push_back(this); }
void World_Sign::OnDisable() { std::erase(*s_signs, Ref(this)); }
void World_Sign_Cover::OnEnable() { s_covers->push_back(this); }
void World_Sign_Cover::OnDisable() { std::erase(*s_covers, Ref(this)); }

void World_Sign::Describe(Fields& fields) {
  fields("_near", _near);
  fields("_far", _far);
}

static float ShareWithin(float value, const Vec2& range) {
  return std::clamp((value - range.x) / (range.y - range.x), 0.0f, 1.0f);
}

// The part of the picture that a sign takes, as shares of the picture's width and height.
static Rect PlaceInPicture(const RectTransform& rect, const Camera& camera) {
  const Vec3 place = rect.Position();
  const Vec3 aside =
      camera.GetTransform().Right() * rect.WorldScale().x * (rect.LocalRect().width / 2);
  const Vec3 up = camera.GetTransform().Up() * rect.WorldScale().y * (rect.LocalRect().height / 2);
  return Rect::FromMinMax(
      {camera.WorldToViewport(place - aside).x, camera.WorldToViewport(place - up).y},
      {camera.WorldToViewport(place + aside).x, camera.WorldToViewport(place + up).y});
}

static Rect PlaceInPicture(const World_Sign_Cover& cover) {
  const std::array<Vec3, 4> corners = cover.GetRect()->WorldCorners();
  const Vec2 picture(Window::Size());
  return Rect::FromMinMax(Vec2(corners[0]) / picture, Vec2(corners[2]) / picture);
}

// How far it is from the bars and controls along the picture's edges.
static float RoomInPicture(const Rect& sign) {
  return std::min({ShareWithin(sign.Max().y, kBelowTheBars), ShareWithin(sign.y, kAboveTheControls),
                   ShareWithin(std::min(sign.x, 1 - sign.Max().x), kBesideTheButtons)});
}

// How little of it lies behind something nearer.
static float RoomBeside(const Rect& sign, const Rect& nearer) {
  constexpr Vec2 kCovered{-0.15f, 0};  // shares of its size: where it is gone, and fully visible
  const Vec2 gap =
      glm::max(nearer.Min() - sign.Max(), sign.Min() - nearer.Max()) / glm::max(sign.Size(), 1e-4f);
  return ShareWithin(std::max(gap.x, gap.y), kCovered);
}

void World_Sign::OnLateUpdate() {
  const Ref<Camera> camera = Camera::Main();
  const RectTransform* rect = GetRect();
  if (!camera || !rect) return;
  const Vec3 way = rect->Position() - camera->GetTransform().Position();
  _distance = glm::length(way) - MetresZoomedOut();
  const bool isSeen =
      glm::dot(way, rect->Forward()) > 0 && glm::dot(way, camera->GetTransform().Forward()) > 0;
  float alpha = isSeen ? std::min(ShareWithin(_distance, _near), ShareWithin(_distance, _far)) : 0;
  _uncovered = std::min(1.0f, _uncovered + Clock::UnscaledDelta() / kReturns);
  if (alpha > 0) {
    _place = PlaceInPicture(*rect, *camera);
    for (const Ref<World_Sign>& other : *s_signs)
      if (other->_alpha > 0 && other->_distance < _distance)
        _uncovered = std::min(_uncovered, RoomBeside(_place, other->_place));
    for (const Ref<World_Sign_Cover>& cover : *s_covers)
      _uncovered = std::min(_uncovered, RoomBeside(_place, PlaceInPicture(*cover)));
    _uncovered = std::min(_uncovered, RoomInPicture(_place));
    alpha = std::min(alpha, _uncovered);
  }
  if (alpha == _alpha) return;
  _alpha = alpha;
  for (const Ref<Graphic>& part : _parts) {
    if (!part) continue;
    part->SetAlpha(alpha);
    part->SetEnabled(alpha > 0);
  }
}

}  // namespace Game
