#pragma once

#include "engine/scene/scene_object.h"

namespace Game {

// The bubble around a character that can't be harmed.
class ShieldBubble {
 public:
  void Show(Transform& wearer, bool isOn);

 private:
  Ref<SceneObject> _shown;
};

}  // namespace Game
