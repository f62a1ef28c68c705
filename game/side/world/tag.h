#pragma once

#include "engine/core/enum_names.h"
#include "engine/physics/collider.h"

namespace Game {

enum class Tag_Type { None = 0, Kill = 1 };
ENUM_NAMES(Tag_Type, None, Kill)

// stand-in: what a collider is marked as
class Tag_Extensions {
 public:
  static bool HasTag(const Ref<Collider>&, Tag_Type) { return false; }
};

}  // namespace Game
