#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/task.h"
#include "engine/scene/component.h"

namespace Game {

// Haptic feedback with whatever the device offers, at least one plain vibration. All of it follows
// the player's vibration switch.
class Vibration {
 public:
  enum class ImpactType { Light = 0, Medium = 1, Heavy = 2 };
  enum class NotificationType { Success = 0, Warning = 1, Error = 2 };

  static void Impact(ImpactType type);
  static void Selection();
  static void Notification(NotificationType type);
  static void Vibrate(int64_t milliseconds);

  // Short pulses that end with their host. At least a frame passes between two.
  static Task<> StartContinuousVibration(Ref<Component> host, float durationSeconds,
                                         float pulseInterval);
  static void StopAllVibrationCoroutines(const Ref<Component>& host);  // and all its other tasks
};
ENUM_NAMES_IN_CLASS(Vibration::ImpactType, Light, Medium, Heavy)
ENUM_NAMES_IN_CLASS(Vibration::NotificationType, Success, Warning, Error)

}  // namespace Game
