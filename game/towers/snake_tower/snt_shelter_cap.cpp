/*
 * Fades a shelter's cap to half see-through while it stands between the camera and the player. A
 * late update tests the lines from the camera to the player's feet and head against a simple
 * half-ball, then moves the alpha a step towards its goal. The renderer is written to only when
 * the alpha changes.
 */
#include "game/towers/snake_tower/snt_shelter_cap.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/physics/shape_maths.h"
#include "engine/render/camera.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"

namespace Game {

REGISTER_TYPE(SNT_Shelter_Cap, "Game.SNT_Shelter_Cap", Component);

void SNT_Shelter_Cap::OnLateUpdate() {
  constexpr float kSeeThrough = 0.5f, kFadePerSecond = 3;
  static const int kAlpha = ShaderProperty::Id("_Alpha");
  const float alpha =
      MoveTowards(_alpha, HidesPlayer() ? kSeeThrough : 1, kFadePerSecond * Clock::Delta());
  if (alpha == _alpha) return;
  _alpha = alpha;
  // Starts from the present block, so other properties set on it are kept.
  PropertyBlock look = _renderer->Block();
  look.SetFloat(kAlpha, alpha);
  _renderer->SetBlock(look);
}

bool SNT_Shelter_Cap::HidesPlayer() const {
  constexpr float kFeet = 0.2f, kHead = 1.5f;  // metres
  const Ref<Camera> camera = Camera::Main();
  const Ref<Character> player = GameStatic::PlayersCharacter();
  if (!camera || !player) return false;
  const Vec3 eye = camera->GetTransform().Position(), place = player->GetTransform().Position();
  return IsBetween(eye, place + kUp * kFeet) || IsBetween(eye, place + kUp * kHead);
}

// Treats the cap as the upper half of a flattened ball. Seen from below its rim, it hides nobody.
bool SNT_Shelter_Cap::IsBetween(const Vec3& eye, const Vec3& point) const {
  const Bounds cap = _renderer->LocalBounds();
  const auto toBall = [&](const Vec3& place) {  // whose radius is 1
    // Puts the origin in the middle of the cap's base: with a y extent of 0.5, the base lands at 0
    // and the top at (0.5 + 0.5) / (0.5 * 2) = 1.
    return (GetTransform().PointToLocal(place) - cap.center + kUp * cap.extents.y) /
           (cap.extents * Vec3(1, 2, 1));
  };
  const Vec3 from = toBall(eye);
  Vec3 to = toBall(point);
  if (from.y <= 0) return false;
  // Cuts off the part below the rim, where there is no cap: from height 3 to -1, the first 3 / (3
  // + 1) = 0.75 of the line is kept.
  if (to.y < 0) to = glm::mix(from, to, from.y / (from.y - to.y));  // down to the rim
  return SquaredLength(NearestOnSegment({0, 0, 0}, from, to)) < 1;
}

}  // namespace Game
