#pragma once

#include "game/speed_course/course_assets.h"

namespace Game {

// stand-in: ready-made trails on a character
class Trail_Provider : public Component {
 public:
  bool TryGetVisual(const Shared<ZTL_Trail_Asset>&, Ref<SceneObject>&) const { return false; }
  void Activate(const Ref<SceneObject>&) {}
  void Deactivate(const Ref<SceneObject>&) {}
};

}  // namespace Game
