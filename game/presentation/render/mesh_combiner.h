#pragma once

#include "game/presentation/render/mesh_combine_helper.h"

namespace Game {

// Merges the objects below it that share a material, so that each material is drawn once.
class MeshCombiner : public Component {
 public:
  void Combine();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;

 private:
  std::vector<Ref<Transform>> _excludeRoots;
  bool _combineOnAwake = false;
  bool _combineOnStart = true;
  bool _addLodGroup = true;
  float _lodCullThreshold = 0.1f;  // share of the picture's height
};

}  // namespace Game
