#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/text/graphic.h"

namespace Game {

// A text in the world, with the board behind it. It fades where it would fill the picture or pass
// behind the bars and controls or a nearer sign, and far away. It can't be read from behind.
class World_Sign : public Component {
 public:
  // How many metres the player has zoomed out, which don't count. Set by CameraManager.
  static inline float (*MetresZoomedOut)() = [] { return 0.0f; };

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnStart() override { _parts = Owner().GetAllInChildren<Graphic>(true); }
  void OnLateUpdate() override;

 private:
  // Distances from the camera in metres: where it is gone, and where it is fully visible. It has to
  // be gone before it could cover a runner that the camera follows.
  Vec2 _near{8, 9.5f};
  Vec2 _far{45, 38};
  float _alpha = 1;
  float _uncovered = 1;  // how little of it lies behind anything nearer; rises slowly
  float _distance = 0;   // from the camera
  Rect _place;           // in the picture
  std::vector<Ref<Graphic>> _parts;
};

// For a text on the screen that has no solid board: no sign shows through it.
class World_Sign_Cover : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace Game
