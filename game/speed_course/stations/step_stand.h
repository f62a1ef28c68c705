#pragma once

#include "base/core/components/mono_cached.h"
#include "game/speed_course/course_assets.h"

namespace Game {

// stand-in: stands where step bonuses are equipped
class ZTL_Step_Stand : public MonoCached {
 public:
  Shared<ZTL_Step_Bonus_Asset> Config() const { return {}; }
};

}  // namespace Game
