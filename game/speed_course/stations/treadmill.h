#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

class Character;

// stand-in: treadmills on which characters train
class ZTL_Treadmill : public MonoCached {
 public:
  void TryAssignAndSnap(const Ref<Character>&) {}
  void ForceExitCharacter(const Ref<Character>&) {}
  void SetHighlightActive(bool) {}
  float SpeedMultiplierValue() const { return 1; }
};

}  // namespace Game
