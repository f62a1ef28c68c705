#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/text/graphic.h"

namespace Game {

// What is written in the world, with the board it stands on. It fades where it would fill the
// picture or pass behind the bars and controls, and far away, where signs would stand in each
// other. Nobody reads it from behind.
class World_Sign : public Component {
 public:
  // How many metres the player has moved the camera back: they don't count. The camera answers.
  static inline float (*MetresZoomedOut)() = [] { return 0.0f; };

  void Describe(Fields& fields) override;
  void OnStart() override { _parts = Owner().GetAllInChildren<Graphic>(true); }
  void OnLateUpdate() override;

 private:
  // Metres from the camera: gone, whole. It is gone before it could cover a runner that the camera
  // follows.
  Vec2 _near{8, 9.5f};
  Vec2 _far{45, 38};
  float _alpha = 1;
  std::vector<Ref<Graphic>> _parts;
};

}  // namespace Game
