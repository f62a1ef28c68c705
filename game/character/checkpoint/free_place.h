#pragma once

#include <functional>
#include <optional>

#include "engine/scene/transform.h"

namespace Game {

// Where somebody can appear: on ground, clear of walls and of everybody who is there.
class FreePlace {
 public:
  // Draws some places and returns the first free one.
  static std::optional<Vec3> Find(const std::function<Vec3()>& draw);
  // A few metres aside, or the place itself when there is no room round it.
  static Vec3 Beside(const Vec3& place);
};

}  // namespace Game
