#pragma once

#include <vector>

#include "engine/render/renderer.h"
#include "engine/scene/layers.h"

namespace Game {

// Merges the meshes below it into one on its own object when it is first enabled, so that a
// decorated building is drawn by one renderer.
class RuntimeMeshCombiner : public Component {
 public:
  enum class ShadowMode { On = 0, Off = 1 };

  void CombineMeshNow();  // and gives the result its layer and shadow
  void CombineMeshes();

  bool CreateMultiMaterialMesh() const { return _createMultiMaterialMesh; }
  void SetCreateMultiMaterialMesh(bool on) { _createMultiMaterialMesh = on; }
  bool CombineInactiveChildren() const { return _combineInactiveChildren; }
  void SetCombineInactiveChildren(bool on) { _combineInactiveChildren = on; }
  bool GenerateUVMap() const { return _generateUVMap; }
  void SetGenerateUVMap(bool on) { _generateUVMap = on; }

  // Merged children are either switched off or destroyed: one choice clears the other.
  bool DeactivateCombinedChildren() const { return _deactivateCombinedChildren; }
  void SetDeactivateCombinedChildren(bool on);
  bool DeactivateCombinedChildrenMeshRenderers() const {
    return _deactivateCombinedChildrenMeshRenderers;
  }
  void SetDeactivateCombinedChildrenMeshRenderers(bool on);
  bool DestroyCombinedChildren() const { return _destroyCombinedChildren; }
  void SetDestroyCombinedChildren(bool on);
  void CheckDeactivateCombinedChildren();
  void CheckDestroyCombinedChildren();

  void Describe(Fields& fields) override;
  void OnEnable() override;

 private:
  Ref<MeshRenderer> Result() const;
  std::vector<Ref<MeshRenderer>> ChildrenToMerge();
  void MergeIntoOneMaterial(const std::vector<Ref<MeshRenderer>>& children, MeshRenderer& result);
  void MergeByMaterial(const std::vector<Ref<MeshRenderer>>& children, MeshRenderer& result);
  void Show(const std::vector<Mesh::Piece>& pieces, Mesh::Merge merge,
            std::vector<Shared<Material>> materials, MeshRenderer& result);
  void PutAway(const std::vector<Ref<MeshRenderer>>& merged);
  void SaveWhatStaysBelow(const std::vector<Ref<MeshRenderer>>& merged);

  std::vector<Ref<MeshRenderer>> _meshFiltersToSkip;
  bool _createMultiMaterialMesh = true;  // a sub-mesh for each material, else one for all
  bool _combineInactiveChildren = true;
  bool _deactivateCombinedChildren = false;
  bool _deactivateCombinedChildrenMeshRenderers = true;
  bool _destroyCombinedChildren = false;
  LayerMask _setLayerAfterCombine;  // the lowest layer of the mask counts
  ShadowMode _setShadowAfterCombine = ShadowMode::Off;
  bool _hasCombined = false;

  // Kept for the files that set them; nothing depends on them.
  bool _generateUVMap = false;
  int _setChannelUVIndex = 0;
  bool _setStaticAfterCombine = true;  // the engine draws standing and moving things alike
};
ENUM_NAMES_IN_CLASS(RuntimeMeshCombiner::ShadowMode, On, Off)

}  // namespace Game
