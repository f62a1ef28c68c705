#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/render/camera.h"
#include "engine/tween/tween.h"

namespace Game {

// Flies the scene's camera through it at the start, while the one behind the player waits.
class CameraFollowPath : public Parlex::MonoSingleton<CameraFollowPath> {
 public:
  // Over the first, the second and the last point, a second for each point given. Killed, it
  // calls nothing more. None without a flight in the scene or with less than two points.
  static Tween Follow(const std::vector<Vec3>& points, const std::function<void()>& onStart,
                      std::function<void()> onComplete);

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;

 private:
  Ref<Camera> _camera;
  Ref<SceneObject> _freeLook;
};

}  // namespace Game
