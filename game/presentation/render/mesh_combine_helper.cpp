/*
 * Groups renderers that look alike and replaces each group by one object with a merged mesh.
 * CollectBelow walks a hierarchy and passes candidates through TryCollect to AddTo, which sorts
 * them by material, property block and layer. ReplaceByCombined then builds the mesh with
 * BuildCombinedMesh, adds the new object and switches the sources off; SpawnCombined wraps it to
 * choose the parent and add a level of detail. Callers decide how large a group must be, but
 * SpawnCombined needs at least one renderer in it.
 */
#include "game/presentation/render/mesh_combine_helper.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/motor/mover.h"
#include "engine/physics/physics_2d.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/detail_group.h"
#include "engine/render/particle_system.h"
#include "engine/text/text.h"

namespace Game {

template <class... Kinds>
static bool IsOneOf(const Component& component) {
  // The cast also matches classes derived from those listed, so a subclass of Text counts as Text.
  return (dynamic_cast<const Kinds*>(&component) || ...);
}

bool MeshCombineHelper::IsUnsupportedKind(const Component& component) {
  return IsOneOf<BodyRenderer, ParticleSystem, Animator, RigidBody, RigidBody2D, Mover, Text>(
      component);
}

bool MeshCombineHelper::IsUnsupported(const SceneObject& object) {
  return std::ranges::any_of(object.Components(),
                             [](const auto& one) { return IsUnsupportedKind(*one); });
}

bool MeshCombineHelper::TryCollect(const Ref<MeshRenderer>& renderer, MeshGroups& groups) {
  // A merged mesh gets a single material, so a renderer with several is refused. The mesh must be
  // readable because its data is copied into the new one.
  if (!renderer || !renderer->IsActiveAndEnabled() || renderer->SharedMaterials().size() != 1 ||
      !renderer->SharedMaterial() || !renderer->GetMesh() || !renderer->GetMesh()->IsReadable())
    return false;
  AddTo(groups, renderer->SharedMaterial(), renderer);
  return true;
}

void MeshCombineHelper::AddTo(MeshGroups& groups, const Shared<Material>& material,
                              const Ref<MeshRenderer>& renderer) {
  int layer = renderer->Owner().Layer();  // cameras show only some layers
  auto found = std::ranges::find_if(groups, [&](const MeshGroup& group) {
    return group.material == material && group.layer == layer && group.block == renderer->Block();
  });
  // The insertion can move the whole vector, so the iterator is taken anew from its result before
  // it is used below.
  if (found == groups.end()) found = groups.insert(found, {material, renderer->Block(), layer, {}});
  found->renderers.push_back(renderer);
}

void MeshCombineHelper::CollectBelow(const Transform& top,
                                     const std::function<bool(const SceneObject&)>& staysOut,
                                     MeshGroups& groups) {
  const SceneObject& object = top.Owner();
  // Returning here drops the whole branch, so a renderer below a moving object is not torn from
  // it.
  if (!object.ActiveInHierarchy() || staysOut(object)) return;
  Ref<DetailGroup> detail = object.Get<DetailGroup>();
  if (!detail || !detail->IsEnabled()) {
    TryCollect(object.Get<MeshRenderer>(), groups);
    for (int i = 0; i < top.ChildCount(); ++i) CollectBelow(top.Child(i), staysOut, groups);
    return;
  }
  if (detail->Levels().empty()) return;
  // The children are not walked here: renderers that the finest level does not list are left as
  // they are.
  for (const Ref<Renderer>& renderer : detail->Levels()[0].renderers) {
    if (!renderer) continue;
    // Climbs from the renderer towards `top` and stops at the first object that must stay out, the
    // renderer's own included. If the climb ends at the root without meeting `top`, the level
    // lists something from elsewhere, which is taken as well.
    const Transform* above = &renderer->GetTransform();
    while (above && above != &top && !staysOut(above->Owner())) above = above->Parent();
    if (!above || above == &top) TryCollect(renderer.As<MeshRenderer>(), groups);
  }
}

MeshCombineHelper::Combined MeshCombineHelper::BuildCombinedMesh(const MeshGroup& group,
                                                                 const Transform* space) {
  Combined made{Shared<Mesh>::Make(), false};
  std::vector<Mesh::Piece> pieces;
  for (const Ref<MeshRenderer>& renderer : group.renderers) {
    AddPieces(pieces, *renderer, space);
    // One source that casts a shadow is enough to make the whole merged mesh cast one.
    made.castsShadow |= renderer->CastsShadow();
  }
  made.mesh->SetName("Combined_" + group.material->Name());
  made.mesh->Combine(pieces);
  return made;
}

// Once a level was merged there is no choice of levels any more. Parts of the finest level that
// were not merged stay visible.
static void EndDetail(DetailGroup& group) {
  group.SetEnabled(false);
  const auto& levels = group.Levels();
  for (size_t i = 1; i < levels.size(); ++i)
    for (const Ref<Renderer>& renderer : levels[i].renderers)
      if (renderer && std::ranges::find(levels[0].renderers, renderer) == levels[0].renderers.end())
        renderer->SetEnabled(false);
}

Ref<MeshRenderer> MeshCombineHelper::ReplaceByCombined(const MeshGroup& group, Transform* parent) {
  // The mesh is built before the scene is touched, so if this throws, the sources are still shown.
  Combined combined = BuildCombinedMesh(group, parent);
  // The vertices are already in the space of `parent`, so the new object is given no pose of its
  // own.
  Ref<SceneObject> object = SceneObject::Create("[Combined] " + group.material->Name(), parent);
  object->SetLayer(group.layer);
  auto renderer = object->Add<MeshRenderer>([&](MeshRenderer& made) {
    made.SetMesh(combined.mesh);
    made.SetSharedMaterials({group.material});
    made.SetBlock(group.block);
    made.SetCastsShadow(combined.castsShadow);
    made.SetReceivesShadow(false);
  });
  for (const Ref<MeshRenderer>& source : group.renderers) {
    source->SetEnabled(false);
    Ref<DetailGroup> detail = source->GetInParents<DetailGroup>();
    // Several sources may share one detail group. The first one disables it, and the check skips
    // it for the others.
    if (detail && detail->IsEnabled()) EndDetail(*detail);
  }
  return renderer;
}

Ref<SceneObject> MeshCombineHelper::SpawnCombined(const MeshGroup& group, Transform* parent,
                                                  bool addDetail, float cullThreshold) {
  Transform* beside = group.renderers.front()->GetTransform().Parent();
  Ref<MeshRenderer> renderer = ReplaceByCombined(group, beside ? beside : parent);
  if (addDetail)
    renderer->Owner()
        .Add<DetailGroup>([&](DetailGroup& made) {
          made.SetLevels({{cullThreshold, {renderer}}});
        })
        ->RecalculateBounds();
  return &renderer->Owner();
}

void MeshCombineHelper::AddPieces(std::vector<Mesh::Piece>& pieces, const MeshRenderer& renderer,
                                  const Transform* space) {
  if (!renderer.GetMesh()) return;
  Mat4 matrix = MatrixInto(space, renderer.GetTransform());
  for (int part = 0; part < renderer.GetMesh()->SubMeshCount(); ++part)
    pieces.push_back({renderer.GetMesh(), part, matrix});
}

Mat4 MeshCombineHelper::MatrixInto(const Transform* space, const Transform& from) {
  Mat4 matrix(1.0f);
  // Multiplies local matrices from `from` upwards until `space` is reached; with no `space` it
  // runs past the root and gives the world matrix. An object at x = 2 below a parent at x = 5 with
  // scale 3 lands at 2 in the parent's space and at 5 + 3 * 2 = 11 in the world, if that parent is
  // a root.
  for (const Transform* step = &from; step != space; step = step->Parent()) {
    // The root was passed without meeting `space`, so `from` is not below it. The matrix now leads
    // to the world, and the inverse leads on into `space`; only this path needs a scale that can
    // be inverted.
    if (!step) return space->InverseWorldMatrix() * matrix;
    matrix = ToMatrix(step->LocalPosition(), step->LocalRotation(), step->LocalScale()) * matrix;
  }
  return matrix;
}

}  // namespace Game
