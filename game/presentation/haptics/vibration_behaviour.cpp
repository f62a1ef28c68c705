/*
 * Passes button calls on to Vibration, using the kinds and times set in the scene.
 */
#include "game/presentation/haptics/vibration_behaviour.h"

#include "engine/core/type_registry.h"

namespace Game {

// These texts are the names by which the functions can be called, so they must stay the same when
// a function is renamed.
REGISTER_TYPE(VibrationBehaviour, "Game.VibrationBehaviour", Component)
    .Callable("TestImpact", &VibrationBehaviour::TestImpact)
    .Callable("TestSelection", &VibrationBehaviour::TestSelection)
    .Callable("TestNotification", &VibrationBehaviour::TestNotification)
    .Callable("StartContinuous", &VibrationBehaviour::StartContinuous)
    .Callable("StopContinuous", &VibrationBehaviour::StopContinuous);

void VibrationBehaviour::Describe(Fields& fields) {
  fields("testImpact", _testImpact);
  fields("testNotification", _testNotification);
  fields("continuousDuration", _continuousDuration);
  fields("continuousPulse", _continuousPulse);
}

void VibrationBehaviour::StartContinuous() {
  // The returned task can be dropped: it belongs to this component, which is also how
  // StopContinuous finds it.
  Vibration::StartContinuousVibration(this, _continuousDuration, _continuousPulse);
}

}  // namespace Game
