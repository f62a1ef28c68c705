#pragma once

#include <functional>
#include <vector>

#include "engine/render/renderer.h"

namespace Game {

// Renderers that can be drawn as one, because they look alike.
struct MeshGroup {
  Shared<Material> material;
  PropertyBlock block;  // every one of them has these values
  int layer = 0;
  std::vector<Ref<MeshRenderer>> renderers;
};
using MeshGroups = std::vector<MeshGroup>;  // in the order in which looks were first met

// What merging the scenery of a scene and merging the objects below a component have in common.
class MeshCombineHelper {
 public:
  // Whether an object moves, is animated or has text, so that it can't become part of a mesh.
  static bool IsUnsupported(const SceneObject& object);
  static bool IsUnsupportedKind(const Component& component);

  // Adds the renderer to those that look like it; returns false when it can't be merged.
  static bool TryCollect(const Ref<MeshRenderer>& renderer, MeshGroups& groups);
  static void AddTo(MeshGroups& groups, const Shared<Material>& material,
                    const Ref<MeshRenderer>& renderer);
  // Collects `top` and all below it, without objects that `staysOut` picks and all below those. Of
  // an object with levels of detail only the finest one is taken.
  static void CollectBelow(const Transform& top,
                           const std::function<bool(const SceneObject&)>& staysOut,
                           MeshGroups& groups);

  struct Combined {
    Shared<Mesh> mesh;
    bool castsShadow = false;  // one of the sources does
  };
  // In the space of that transform, or in that of the world.
  static Combined BuildCombinedMesh(const MeshGroup& group, const Transform* space = nullptr);
  // Adds an object below `parent` that shows the merged mesh, and switches off its sources with all
  // their levels of detail. The sources must not move within `parent` later.
  static Ref<MeshRenderer> ReplaceByCombined(const MeshGroup& group, Transform* parent = nullptr);
  // The same beside the first source, or below `parent` if that source has no parent. With detail
  // it is not drawn while it fills less than this share of the picture's height.
  static Ref<SceneObject> SpawnCombined(const MeshGroup& group, Transform* parent, bool addDetail,
                                        float cullThreshold);

  // All that the renderer shows, placed in that space.
  static void AddPieces(std::vector<Mesh::Piece>& pieces, const MeshRenderer& renderer,
                        const Transform* space);
  // Takes a point of `from` into `space`, or into the world. Below `space` this holds whatever pose
  // and scale `space` itself has, even a scale of zero.
  static Mat4 MatrixInto(const Transform* space, const Transform& from);
};

}  // namespace Game
