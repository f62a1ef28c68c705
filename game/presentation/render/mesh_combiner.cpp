/*
 * Merges look-alike renderers below its own object, at creation, at the start or when Combine is
 * called, leaving the collecting and replacing to MeshCombineHelper.
 */
#include "game/presentation/render/mesh_combiner.h"

#include <algorithm>

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(MeshCombiner, "Game.MeshCombiner", Component)
    .Callable("Combine", &MeshCombiner::Combine);

void MeshCombiner::Describe(Fields& fields) {
  fields("_excludeRoots", _excludeRoots);
  fields("_combineOnAwake", _combineOnAwake);
  fields("_combineOnStart", _combineOnStart);
  fields("_addLodGroup", _addLodGroup);
  fields("_lodCullThreshold", _lodCullThreshold);
}

void MeshCombiner::OnCreate() {
  if (_combineOnAwake) Combine();
}

void MeshCombiner::OnStart() {
  // With both flags set the work was already done in OnCreate, so it is not repeated.
  if (_combineOnStart && !_combineOnAwake) Combine();
}

void MeshCombiner::Combine() {
  MeshGroups groups;
  auto staysOut = [this](const SceneObject& object) {
    return std::ranges::find(_excludeRoots, &object.GetTransform()) != _excludeRoots.end() ||
           MeshCombineHelper::IsUnsupported(object);
  };
  // The filter is applied to this object too: if it is excluded or has an unsupported component
  // itself, nothing below it is merged.
  MeshCombineHelper::CollectBelow(GetTransform(), staysOut, groups);
  // A group of one would gain nothing from a new mesh, so it stays as it is.
  for (const MeshGroup& group : groups)
    if (group.renderers.size() >= 2)
      MeshCombineHelper::SpawnCombined(group, &GetTransform(), _addLodGroup, _lodCullThreshold);
}

}  // namespace Game
