#pragma once

#include "base/ui/utils/halton.h"
#include "base/ui/widgets/auto_objects.h"
#include "engine/core/run_static.h"

namespace Yarnkit {

// One point for the whole game that moves on through the unit box and fills it evenly.
class YUtilsHaltonSequence {
 public:
  static const Vec3& CurrentPosition() { return s_sequence->Point(); }
  static void Reset() { *s_sequence = {}; }
  static int64_t Increment(bool useX, bool useY, bool useZ) {  // returns the number of steps so far
    return s_sequence->Increment(useX, useY, useZ);
  }

 private:
  static inline RunStatic<HaltonSequence> s_sequence;
};

// Raises an event whenever it is disabled, whatever the reason.
class GameObjectAutoDestruct : public Parlex::AutoDestructObject {
 public:
  Event<const Ref<SceneObject>&> eventDestruct;

  void OnDisable() override;
};

}  // namespace Yarnkit
