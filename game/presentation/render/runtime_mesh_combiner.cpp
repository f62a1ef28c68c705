/*
 * Merges the child meshes of an object into one mesh on that object and then puts the children
 * away. OnEnable starts this once; CombineMeshNow can also be called by name. CombineMeshes
 * collects the children, merges them either into one material or into a sub-mesh for each look,
 * and hands the result to Show. PutAway comes last, because merging still reads the children's
 * meshes and materials, and it first rescues unmerged renderers that hang below merged ones.
 */
#include "game/presentation/render/runtime_mesh_combiner.h"

#include <algorithm>
#include <bit>
#include <unordered_set>

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "game/presentation/render/mesh_combine_helper.h"

namespace Game {

REGISTER_TYPE(RuntimeMeshCombiner, "Game.RuntimeMeshCombiner", Component)
    .Callable("CombineMeshNow", &RuntimeMeshCombiner::CombineMeshNow);

void RuntimeMeshCombiner::Describe(Fields& fields) {
  fields("meshFiltersToSkip", _meshFiltersToSkip);
  fields("createMultiMaterialMesh", _createMultiMaterialMesh);
  fields("combineInactiveChildren", _combineInactiveChildren);
  fields("deactivateCombinedChildren", _deactivateCombinedChildren);
  fields("deactivateCombinedChildrenMeshRenderers", _deactivateCombinedChildrenMeshRenderers);
  fields("generateUVMap", _generateUVMap);
  fields("destroyCombinedChildren", _destroyCombinedChildren);
  fields("setLayerAfterCombine", _setLayerAfterCombine);
  fields("setChannelUVIndex", _setChannelUVIndex);
  fields("setStaticAfterCombine", _setStaticAfterCombine);
  fields("setShadowAfterCombine", _setShadowAfterCombine);
  fields("_hasCombined", _hasCombined);  // a copy has the merged mesh already
}

void RuntimeMeshCombiner::SetDeactivateCombinedChildren(bool on) {
  _deactivateCombinedChildren = on;
  CheckDeactivateCombinedChildren();
}
void RuntimeMeshCombiner::SetDeactivateCombinedChildrenMeshRenderers(bool on) {
  _deactivateCombinedChildrenMeshRenderers = on;
  CheckDeactivateCombinedChildren();
}
void RuntimeMeshCombiner::SetDestroyCombinedChildren(bool on) {
  _destroyCombinedChildren = on;
  CheckDestroyCombinedChildren();
}
// The setting changed last wins. Turning an option off clears nothing and does not bring back the
// one it had cleared.
void RuntimeMeshCombiner::CheckDeactivateCombinedChildren() {
  if (_deactivateCombinedChildren || _deactivateCombinedChildrenMeshRenderers)
    _destroyCombinedChildren = false;
}
void RuntimeMeshCombiner::CheckDestroyCombinedChildren() {
  if (_destroyCombinedChildren)
    _deactivateCombinedChildren = _deactivateCombinedChildrenMeshRenderers = false;
}

void RuntimeMeshCombiner::OnEnable() {
  // The flag is set before merging and is a described field, so enabling the object again does not
  // merge a second time.
  if (!std::exchange(_hasCombined, true)) CombineMeshNow();
}

void RuntimeMeshCombiner::CombineMeshNow() {
  CombineMeshes();
  uint32_t layers = _setLayerAfterCombine.bits;
  // The lowest set bit gives the layer: mask 12, binary 1100, gives layer 2. An empty mask needs
  // its own case, since countr_zero would return 32.
  Owner().SetLayer(layers ? std::countr_zero(layers) : 0);
  Result()->SetCastsShadow(_setShadowAfterCombine == ShadowMode::On);
}

void RuntimeMeshCombiner::CombineMeshes() {
  std::vector<Ref<MeshRenderer>> children = ChildrenToMerge();
  if (_createMultiMaterialMesh)
    MergeByMaterial(children, *Result());
  else
    MergeIntoOneMaterial(children, *Result());
  PutAway(children);
}

Ref<MeshRenderer> RuntimeMeshCombiner::Result() const {
  // The renderer is added on the first call and found again by later ones, so CombineMeshNow sets
  // the shadow on the same renderer that got the mesh.
  Ref<MeshRenderer> own = Get<MeshRenderer>();
  return own ? own : Owner().Add<MeshRenderer>();
}

std::vector<Ref<MeshRenderer>> RuntimeMeshCombiner::ChildrenToMerge() {
  // Empty entries and the combiner's own object are dropped from the list for good, not just for
  // this merge.
  std::erase_if(_meshFiltersToSkip,
                [this](const Ref<MeshRenderer>& one) { return !one || &one->Owner() == &Owner(); });
  auto children = Owner().GetAllInChildren<MeshRenderer>(_combineInactiveChildren);
  std::erase_if(children, [this](const Ref<MeshRenderer>& child) {
    // The combiner's own renderer holds the result, so it must be neither merged into itself nor
    // put away afterwards.
    if (&child->Owner() == &Owner() ||
        std::ranges::find(_meshFiltersToSkip, child) != _meshFiltersToSkip.end())
      return true;
    // A child without a mesh stays in the list and is put away like the others. One with an
    // unreadable mesh leaves the list, so its own renderer goes on drawing it.
    if (!child->GetMesh() || child->GetMesh()->IsReadable()) return false;
    Log::Warning("its mesh cannot be read any more, so it is drawn separately", child.Get());
    return true;
  });
  return children;
}

void RuntimeMeshCombiner::MergeIntoOneMaterial(const std::vector<Ref<MeshRenderer>>& children,
                                               MeshRenderer& result) {
  std::vector<Mesh::Piece> pieces;
  for (const Ref<MeshRenderer>& child : children)
    MeshCombineHelper::AddPieces(pieces, *child, &GetTransform());
  std::vector<Shared<Material>> materials;
  // The first child's material is used for everything. Without children the result gets an empty
  // list of materials.
  if (!children.empty()) materials.push_back(children.front()->SharedMaterial());
  Show(pieces, Mesh::Merge::IntoOne, std::move(materials), result);
}

// A copy of the material with a renderer's own values.
static Shared<Material> WithValues(const Shared<Material>& material, const PropertyBlock& values) {
  // The merged result is a single renderer, so values that each child kept beside its material
  // have to move into the material. Without such values the shared material is used as it is.
  if (!material || values.IsEmpty()) return material;
  // The values go into a copy, or everything else that uses this material would change with it.
  Shared<Material> own = Material::Copy(material);
  for (const PropertyBlock::Entry& entry : values.Entries()) switch (entry.kind) {
      case PropertyKind::Float: own->SetFloat(entry.id, entry.value.x); break;
      case PropertyKind::Vector: own->SetVector(entry.id, entry.value); break;
      case PropertyKind::Color: own->SetColor(entry.id, values.GetColor(entry.id)); break;
      case PropertyKind::Texture: own->SetTexture(entry.id, entry.texture); break;
    }
  return own;
}

void RuntimeMeshCombiner::MergeByMaterial(const std::vector<Ref<MeshRenderer>>& children,
                                          MeshRenderer& result) {
  // What makes pieces look alike: the same material and equal renderer values. Two walls with one
  // material but different tints are two looks.
  struct Look {
    Shared<Material> material;
    PropertyBlock values;
    std::vector<Mesh::Piece> pieces;
  };
  std::vector<Look> looks;  // in the order in which they first appear
  for (const Ref<MeshRenderer>& child : children) {
    std::vector<Mesh::Piece> pieces;
    MeshCombineHelper::AddPieces(pieces, *child, &GetTransform());
    int slots = static_cast<int>(child->SharedMaterials().size());
    for (const Mesh::Piece& piece : pieces) {
      // A mesh may have more sub-meshes than its renderer has materials; the rest use the last
      // one. With 3 sub-meshes and 2 materials, sub-mesh 2 takes min(2, 1) = material 1.
      Shared<Material> material = child->SharedMaterial(std::min(piece.subMesh, slots - 1));
      auto look = std::ranges::find_if(looks, [&](const Look& one) {
        return one.material == material && one.values == child->Block();
      });
      // The iterator is taken from insert, because growing the vector may invalidate the old one.
      if (look == looks.end()) look = looks.insert(look, {material, child->Block(), {}});
      look->pieces.push_back(piece);
    }
  }

  std::vector<Mesh::Piece> subMeshes;
  std::vector<Shared<Material>> materials;
  // Each look is first merged into a mesh of its own, which then becomes one sub-mesh of the
  // result. Both lists grow together, so sub-mesh and material share an index: five children with
  // two looks end as two sub-meshes and two materials.
  for (const Look& look : looks) {
    auto merged = Shared<Mesh>::Make();
    merged->Combine(look.pieces);
    subMeshes.push_back({merged});
    materials.push_back(WithValues(look.material, look.values));
  }
  Show(subMeshes, Mesh::Merge::OneSubMeshEach, std::move(materials), result);
}

void RuntimeMeshCombiner::Show(const std::vector<Mesh::Piece>& pieces, Mesh::Merge merge,
                               std::vector<Shared<Material>> materials, MeshRenderer& result) {
  // A new mesh is built for each merge, so another renderer that still shows an earlier result is
  // not affected.
  auto mesh = Shared<Mesh>::Make();
  mesh->SetName(Owner().Name());
  mesh->Combine(pieces, merge);
  result.SetMesh(mesh);
  result.SetSharedMaterials(std::move(materials));
}

void RuntimeMeshCombiner::PutAway(const std::vector<Ref<MeshRenderer>>& merged) {
  // Must run before the loop, as destroying or deactivating an object takes everything below it
  // along. Disabling only the renderers leaves the objects active, so nothing needs saving then.
  if (_destroyCombinedChildren || _deactivateCombinedChildren) SaveWhatStaysBelow(merged);
  for (const Ref<MeshRenderer>& child : merged) {
    if (!child) continue;  // destroyed with its parent
    // Destroying takes precedence if the options are set together; the other two can both apply to
    // one child.
    if (_destroyCombinedChildren) {
      DestroyNow(Ref<SceneObject>(&child->Owner()));
      continue;
    }
    if (_deactivateCombinedChildren) child->Owner().SetActive(false);
    if (_deactivateCombinedChildrenMeshRenderers) child->SetEnabled(false);
  }
}

// Children that were not merged must not vanish with a merged one above them.
void RuntimeMeshCombiner::SaveWhatStaysBelow(const std::vector<Ref<MeshRenderer>>& merged) {
  std::unordered_set<const SceneObject*> objects;
  for (const Ref<MeshRenderer>& one : merged) objects.insert(&one->Owner());
  // Inactive children are included, so an unmerged one that is switched on later is still there.
  // Only objects with a MeshRenderer are looked for; others below a merged object share its fate.
  for (const Ref<MeshRenderer>& child : Owner().GetAllInChildren<MeshRenderer>(true)) {
    if (objects.contains(&child->Owner())) continue;
    Transform& own = child->GetTransform();
    // Walks up from the parent and stops at the combiner, which itself is never put away. In
    // Wall/Hook/Lamp with only Wall merged, Lamp passes Hook, meets Wall and moves directly below
    // the combiner.
    for (Transform* above = own.Parent(); above && above != &GetTransform();
         above = above->Parent())
      if (objects.contains(&above->Owner())) {
        own.SetParent(&GetTransform());
        break;
      }
  }
}

}  // namespace Game
