#pragma once

#include "base/ui/utils/halton.h"
#include "engine/tween/tween_handle.h"
#include "legacy/components.h"

namespace Yarnkit {

// One point for the whole game that moves on through the unit box and fills it evenly.
class YUtilsHaltonSequence {
 public:
  static const Vec3& CurrentPosition() { return s_sequence->Point(); }
  static void Reset() { *s_sequence = {}; }
  static int64_t Increment(bool useX, bool useY, bool useZ) {  // how many steps were made
    return s_sequence->Increment(useX, useY, useZ);
  }

 private:
  static inline RunStatic<HaltonSequence> s_sequence;
};

// Removes its object some time after it was enabled.
class GameObjectAutoDestruct : public MonoCached {
 public:
  Event<const Ref<SceneObject>&> eventDestruct;  // whenever it is disabled

  void Destruct();

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  float _delay = 0;            // seconds of game time
  bool _deactiveOnly = false;  // else it is destroyed
  TweenHandle _tween;
};

}  // namespace Yarnkit
