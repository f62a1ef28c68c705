#pragma once

#include "game/presentation/haptics/vibration.h"

namespace Game {

// Lets buttons of a scene try every kind of vibration.
class VibrationBehaviour : public Component {
 public:
  void TestImpact() { Vibration::Impact(_testImpact); }
  void TestSelection() { Vibration::Selection(); }
  void TestNotification() { Vibration::Notification(_testNotification); }
  void StartContinuous();
  void StopContinuous() { Vibration::StopAllVibrationCoroutines(this); }

  void Describe(Fields& fields) override;

 private:
  Vibration::ImpactType _testImpact = Vibration::ImpactType::Medium;
  Vibration::NotificationType _testNotification = Vibration::NotificationType::Success;
  float _continuousDuration = 1;   // seconds
  float _continuousPulse = 0.12f;  // seconds from one to the next
};

}  // namespace Game
