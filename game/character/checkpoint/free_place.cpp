/*
 * Finds room for a character by trial: a draw function proposes points, and Search returns the
 * first with fairly level ground, nobody close and space for a body. It gives up after a fixed
 * number of draws, so callers have to handle an empty result.
 */
#include "game/character/checkpoint/free_place.h"

#include "base/ui/extensions/extensions_camera.h"
#include "engine/core/random.h"
#include "engine/physics/physics.h"
#include "game/character/character.h"
#include "game/character/character_static.h"
#include "game/presentation/config/factory_config.h"

namespace Game {

namespace {

constexpr int kDraws = 100;
constexpr float kStep = 0.3f;        // metres that the ground may lie higher or lower
constexpr float kFromOthers = 1.5f;  // metres

std::optional<Vec3> GroundAt(const Vec3& place) {
  const auto hit =
      Physics::Raycast(place + kUp * kStep, -kUp, 2 * kStep, Factory_Config::LayerDefault());
  // The ray starts 0.3 above the place and runs 0.6 down. A normal above 0.7 allows slopes up to
  // about 45 degrees.
  return hit && hit->normal.y > 0.7f ? std::optional(hit->point) : std::nullopt;
}

bool IsWalled(const Vec3& ground) {
  constexpr float kRadius = 0.4f;
  std::array<Ref<Collider>, 1> buffer;
  // The capsule spans 0.2 to 1.6 above the ground. The gap below keeps the ground itself from
  // counting as a wall.
  return !Physics::OverlapCapsule(ground + kUp * (kRadius + 0.2f), ground + kUp * 1.2f, kRadius,
                                  buffer, Factory_Config::LayerDefault())
              .empty();
}

bool IsTaken(const Vec3& place) {
  return std::ranges::any_of(Character_Static::Characters(), [&](const Ref<Character>& other) {
    return !other->IsDead() && glm::distance(other->GetTransform().Position(), place) < kFromOthers;
  });
}

std::function<Vec3()> DrawAround(const Vec3& point, float nearest, float furthest) {
  // Captures by value, because the returned function outlives these parameters.
  return [=] {
    const Quat turn = AngleAxis(Random::Global().Range(0.0f, 360.0f), kUp);
    return point + turn * kForward * Random::Global().Range(nearest, furthest);
  };
}

std::optional<Vec3> Search(const std::function<Vec3()>& draw, bool mayBeSeen) {
  for (int i = 0; i < kDraws; ++i) {
    const Vec3 place = draw();
    if (!mayBeSeen && FreePlace::IsInPicture(place)) continue;
    // The ground comes first, since the other two checks use the point found there and not the one
    // drawn.
    if (const auto ground = GroundAt(place); ground && !IsTaken(*ground) && !IsWalled(*ground))
      return ground;
  }
  return std::nullopt;
}

}  // namespace

std::optional<Vec3> FreePlace::Find(const std::function<Vec3()>& draw) {
  return Search(draw, true);
}

std::optional<Vec3> FreePlace::FindAround(const Vec3& point, float nearest, float furthest) {
  return Find(DrawAround(point, nearest, furthest));
}

Vec3 FreePlace::Beside(const Vec3& place) {
  const auto aside = DrawAround(place, 2, 6);
  // Tries unseen places first, then any place in the same ring of 2 to 6 metres.
  const auto unseen = Search(aside, false);
  return unseen ? *unseen : Find(aside).value_or(place);
}

bool FreePlace::IsInPicture(const Vec3& place) {
  constexpr float kReach = 0.8f;  // metres round its chest
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return false;
  const Vec3 chest = camera->WorldToViewport(place + Character::kChest);
  // Behind the camera the viewport position means nothing, and the depth is needed as a distance
  // below.
  if (chest.z <= 0) return false;
  // Widens the picture, which runs from 0 to 1, by the body's reach. Where the view is 8 metres
  // wide, 0.8 / 8 lets x run from -0.1 to 1.1.
  const Vec2 rim = kReach / ExtensionsCameraPerspective::SizeAtDistance(*camera, chest.z);
  return chest.x > -rim.x && chest.x < 1 + rim.x && chest.y > -rim.y && chest.y < 1 + rim.y;
}

}  // namespace Game
