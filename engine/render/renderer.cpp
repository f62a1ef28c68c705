/*
 * Keeps what a renderer shows and tells the render world when that joins, leaves or moves.
 * Enabling a renderer adds it to the world and starts a watch on its transform; from then on a
 * move or a new mesh only marks its place as out of date. When a draw list is filled, Collect
 * hands over the mesh with its matrices. A body renderer also ties each part of its mesh to a
 * transform by name, and its bounds, poses and part lookups all go through that one table, which
 * is rebuilt when next needed.
 */
#include "engine/render/renderer.h"

#include <algorithm>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/render/draw_list.h"
#include "engine/render/render_world.h"

REGISTER_TYPE(MeshRenderer, "MeshRenderer", Renderer);
REGISTER_TYPE(BodyRenderer, "BodyRenderer", Renderer);

Renderer::Renderer() = default;
Renderer::~Renderer() = default;

void Renderer::SetSharedMaterials(std::vector<Shared<Material>> materials) {
  _materials = std::move(materials);
  // With the flag down, the next call of OwnMaterials copies the new materials instead of changing
  // those that others share.
  _ownsMaterials = false;
}

Shared<Material> Renderer::SharedMaterial(int slot) const {
  return slot >= 0 && static_cast<size_t>(slot) < _materials.size()
             ? _materials[static_cast<size_t>(slot)]
             : nullptr;
}

// A slot past the end makes the list longer: slot 3 in a list of two gives four slots, with slot 2
// empty. A negative slot changes nothing. The flag stands for all slots together, so slots that
// were already copied are copied once more by the next OwnMaterials.
void Renderer::SetSharedMaterial(Shared<Material> material, int slot) {
  if (slot < 0) return;
  if (static_cast<size_t>(slot) >= _materials.size())
    _materials.resize(static_cast<size_t>(slot) + 1);
  _materials[static_cast<size_t>(slot)] = std::move(material);
  _ownsMaterials = false;
}

const std::vector<Shared<Material>>& Renderer::OwnMaterials() {
  if (!_ownsMaterials)
    for (Shared<Material>& material : _materials)
      if (material) material = Material::Copy(material);
  _ownsMaterials = true;
  return _materials;
}

Shared<Material> Renderer::OwnMaterial(int slot) {
  OwnMaterials();
  return SharedMaterial(slot);
}

// Renderers on the figure's own object are left out of the test, which is what keeps the body
// itself visible.
bool Renderer::IsHidden() const {
  return std::ranges::any_of(RenderWorld::All().hiding, [this](const BodyRenderer* figure) {
    return &figure->Owner() != &Owner() && GetTransform().IsBelow(figure->GetTransform());
  });
}

void Renderer::SetBlock(PropertyBlock block) { _block = std::move(block); }

Bounds Renderer::WorldBounds() const { return Moved(LocalBounds(), GetTransform().WorldMatrix()); }

void Renderer::Describe(Fields& fields) {
  fields("materials", _materials);
  fields("ownsMaterials", _ownsMaterials);
  fields("castsShadow", _castsShadow);
  fields("receivesShadow", _receivesShadow);
  fields("sortingOrder", _sortingOrder);
}

// The flag has to go down first. Left up, OwnMaterials would take the materials for copies already
// and hand out the shared ones.
void Renderer::OnCreate() {
  // A clone of a renderer with own materials gets its own in turn.
  if (std::exchange(_ownsMaterials, false)) OwnMaterials();
}

void Renderer::OnEnable() {
  GetTransform().AddWatch(*this);
  RenderWorld::Add(*this);
}

void Renderer::OnDisable() {
  GetTransform().RemoveWatch(*this);
  RenderWorld::Remove(*this);
}

void Renderer::BoundsChanged() { RenderWorld::MarkMoved(*this); }
void Renderer::OnMoved() { RenderWorld::MarkMoved(*this); }

void MeshRenderer::SetMesh(Shared<Mesh> mesh) {
  _mesh = std::move(mesh);
  BoundsChanged();
}

Bounds MeshRenderer::LocalBounds() const { return _mesh ? _mesh->LocalBounds() : Bounds(); }

void MeshRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("mesh", _mesh);
}

void MeshRenderer::Collect(DrawList& list) {
  if (_mesh) list.AddMesh(*this, *_mesh, GetTransform().WorldMatrix());
}

// The old parts no longer fit the new mesh, so they are looked up again. Transforms that the new
// mesh names and the model lacks are not made here; that takes MakeParts or enabling.
void BodyRenderer::SetMesh(Shared<Mesh> mesh) {
  _mesh = std::move(mesh);
  _partsFound = false;
  BoundsChanged();
}

// The wish is kept while the renderer is disabled, and OnEnable calls this again to put it into
// effect.
void BodyRenderer::SetHidesCarried(bool on) {
  _hidesCarried = on;
  RenderWorld::Leave(RenderWorld::All().hiding, this);
  if (on && IsInWorld()) RenderWorld::Join(RenderWorld::All().hiding, this);
}

void BodyRenderer::FindParts() {
  _partsFound = true;
  _parts.clear();
  if (!_mesh) return;
  Transform& root = _root ? *_root : GetTransform();
  // Names may stand at any depth.
  std::vector<Transform*> below{&root};
  // The list grows while it is walked, so it goes by index; iterators would not survive push_back.
  // The walk goes level by level, so of several transforms with the same name the one nearest the
  // root is found.
  for (size_t i = 0; i < below.size(); ++i)
    for (int child = 0; child < below[i]->ChildCount(); ++child)
      below.push_back(&below[i]->Child(child));
  for (const Mesh::Part& part : _mesh->Parts()) {
    auto found = std::ranges::find_if(
        below, [&](Transform* one) { return one->Owner().Name() == part.name; });
    // A missing part still takes its place, so that the indices stay those of the mesh.
    _parts.emplace_back(found == below.end() ? nullptr : *found);
  }
}

const std::vector<Ref<Transform>>& BodyRenderer::Parts() {
  if (!_partsFound) FindParts();
  return _parts;
}

Ref<Transform> BodyRenderer::FindPart(std::string_view name) {
  int index = _mesh ? _mesh->FindPart(name) : -1;
  return index < 0 ? nullptr : Parts()[static_cast<size_t>(index)];
}

void BodyRenderer::MakeParts() {
  if (!_mesh) return;
  // Works on a copy that also takes in the transforms made here, so that a later part can hang on
  // a parent made a moment ago.
  std::vector<Ref<Transform>> parts = Parts();
  const auto& wanted = _mesh->Parts();
  Transform& root = _root ? *_root : GetTransform();
  for (size_t i = 0; i < wanted.size(); ++i) {
    if (parts[i]) continue;
    // A part without a parent gets the largest index, which fails the test below. So does a parent
    // that stands after its child in the mesh; such a part goes directly below the root.
    auto parent = wanted[i].parent >= 0 ? static_cast<size_t>(wanted[i].parent) : SIZE_MAX;
    bool hasParent = parent < i && parts[parent];
    // Rest places are relative to the model, a transform's place to its parent: with a parent at
    // height 1 and the part at 1.5, the part is made 0.5 above its parent.
    Mat4 local = hasParent ? glm::inverse(wanted[parent].rest) * wanted[i].rest : wanted[i].rest;
    Vec3 position, scale;
    Quat rotation;
    FromMatrix(local, position, rotation, scale);
    Ref<SceneObject> made =
        SceneObject::Create(wanted[i].name, hasParent ? parts[parent].Get() : &root);
    Transform& transform = made->GetTransform();
    transform.SetLocalPosition(position);
    transform.SetLocalRotation(rotation);
    transform.SetLocalScale(scale);
    made->SetLayer(Owner().Layer());
    parts[i] = &transform;
    _partsFound = false;
  }
}

Bounds BodyRenderer::LocalBounds() const { return _mesh ? _mesh->LocalBounds() : Bounds(); }

Bounds BodyRenderer::WorldBounds() const {
  // Parts swing, so the box around their places grows by more than half the size of the model.
  auto& self = const_cast<BodyRenderer&>(*this);
  Bounds local = LocalBounds();
  // The box starts at part 0, so without it the bounds of the resting mesh are used.
  if (!_mesh || self.Parts().empty() || !_parts[0]) return Renderer::WorldBounds();
  Vec3 low = _parts[0]->Position(), high = low;
  for (const Ref<Transform>& part : _parts) {
    if (!part) continue;
    low = glm::min(low, part->Position());
    high = glm::max(high, part->Position());
  }
  Bounds bounds = Bounds::FromMinMax(low, high);
  Vec3 scale = glm::abs(GetTransform().WorldScale());
  // The largest scale counts for all axes because parts can turn: extents of 0.5, 1, 0.5 at scale
  // 2 add 0.6, 1.2, 0.6.
  bounds.extents += local.extents * 0.6f * std::max({scale.x, scale.y, scale.z});
  return bounds;
}

void BodyRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("mesh", _mesh);
  fields("root", _root);
}

void BodyRenderer::OnEnable() {
  _partsFound = false;
  MakeParts();
  Renderer::OnEnable();
  RenderWorld::Join(RenderWorld::All().bodies, this);
  // Has to follow Renderer::OnEnable, since it joins the list only when the renderer is in the
  // world.
  SetHidesCarried(_hidesCarried);
}
void BodyRenderer::OnDisable() {
  Renderer::OnDisable();
  RenderWorld::Leave(RenderWorld::All().bodies, this);
  RenderWorld::Leave(RenderWorld::All().hiding, this);
}

void BodyRenderer::Collect(DrawList& list) {
  if (!_mesh) return;
  const auto& parts = Parts();
  _poses.clear();
  if (parts.empty()) return list.AddMesh(*this, *_mesh, GetTransform().WorldMatrix());
  // A part without a transform is drawn with the object's own matrix, so there is still one pose
  // for each part.
  for (size_t i = 0; i < parts.size(); ++i)
    _poses.push_back(parts[i] ? parts[i]->WorldMatrix() * _mesh->FromRest(static_cast<int>(i))
                              : GetTransform().WorldMatrix());
  list.AddMesh(*this, *_mesh, _poses[0], _poses);
}
