#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/render/camera.h"
#include "engine/tween/tween.h"

namespace Game {

// Flies the camera through the scene at the start, while the camera behind the player waits.
class CameraFollowPath : public Parlex::MonoSingleton<CameraFollowPath> {
 public:
  // Flies over the first, the second and the last point, in one second for each point given. A
  // killed flight calls nothing more. Returns none without a flight in the scene or with fewer than
  // two points.
  static Tween Follow(const std::vector<Vec3>& points, const std::function<void()>& onStart,
                      std::function<void()> onComplete);

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;

 private:
  Ref<Camera> _camera;
  Ref<SceneObject> _freeLook;
};

}  // namespace Game
