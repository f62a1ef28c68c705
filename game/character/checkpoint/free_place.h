#pragma once

#include <functional>
#include <optional>

#include "engine/scene/transform.h"

namespace Game {

// Finds places where a character can appear: on ground, clear of walls and of other characters.
class FreePlace {
 public:
  // Tries some places that `draw` returns; the first free one is the result.
  static std::optional<Vec3> Find(const std::function<Vec3()>& draw);
  // Some metres away from a point, in any direction.
  static std::optional<Vec3> FindAround(const Vec3& point, float nearest, float furthest);
  // A few metres aside, if possible where the camera doesn't look; or the place itself when there
  // is no room round it.
  static Vec3 Beside(const Vec3& place);
  // Whether the player would see somebody appear there.
  static bool IsInPicture(const Vec3& place);
};

}  // namespace Game
