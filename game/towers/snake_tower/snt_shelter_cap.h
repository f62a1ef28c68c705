#pragma once

#include "engine/render/renderer.h"
#include "game/shell/loading/mesh_scene_combiner.h"

namespace Game {

// The cap of a mushroom: half see-through while it hides the player from the camera.
class SNT_Shelter_Cap : public Tag_SkipMeshSceneCombiner {
 public:
  void OnCreate() override { _renderer = Get<MeshRenderer>(); }
  void OnLateUpdate() override;

 private:
  bool HidesPlayer() const;
  bool IsBetween(const Vec3& eye, const Vec3& point) const;

  Ref<MeshRenderer> _renderer;
  float _alpha = 1;
};

}  // namespace Game
