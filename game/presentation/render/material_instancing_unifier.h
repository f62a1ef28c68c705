#pragma once

#include <vector>

#include "engine/render/renderer.h"

namespace Game {

// Before its first frame, gives things whose materials are variants of one material that shared
// material, and keeps on each of them what differs. They can then be drawn together.
class Material_Instancing_Unifier : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  std::vector<Ref<MeshRenderer>> FindRenderers() const;

  Shared<Material> _sharedMaterial;    // none: that of auto-tiled scenery
  std::vector<Ref<Transform>> _roots;  // none: the whole scene
  bool _logResult = true;
};

}  // namespace Game
