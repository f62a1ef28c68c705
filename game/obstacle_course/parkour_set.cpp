/*
 * Registers the pieces of the obstacle course by name and makes a broken glass platform whole
 * again after a delay.
 */
#include "game/obstacle_course/parkour_set.h"

#include "engine/core/type_registry.h"

namespace ParkourSet {

// The prefix keeps these names apart from the classes in Obby that are called the same.
REGISTER_TYPE(PlatformFade, "ParkourSet.PlatformFade", Parlex::MonoCached);
REGISTER_TYPE(PlatformKill, "ParkourSet.PlatformKill", Parlex::MonoCached);
REGISTER_TYPE(PlatformBreakable, "ParkourSet.PlatformBreakable", Component);
REGISTER_TYPE(PlatformGlass, "ParkourSet.PlatformGlass", Component);
REGISTER_TYPE(PlatformMove, "ParkourSet.PlatformMove", Yarnkit::MonoCached);
REGISTER_TYPE(PlatformGroup, "ParkourSet.PlatformGroup", Component);
REGISTER_TYPE(SplineArranger, "ParkourSet.SplineArranger", Component);

void PlatformGlass::Describe(Fields& fields) {
  Platform_Glass::Describe(fields);
  fields("_respawnDelay", _respawnDelay);
}

void PlatformGlass::OnGlassBreak() {
  Platform_Glass::OnGlassBreak();
  // Another break starts the wait anew, so an earlier timer can't rebuild the pane too soon.
  _respawn.Stop();
  _respawn = TweenHandle::Delay(
      this, _respawnDelay, [this] { GenerateBreakable(); }, true);
}

}  // namespace ParkourSet
