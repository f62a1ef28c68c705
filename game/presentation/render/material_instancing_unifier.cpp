/*
 * Moves renderers from their own variants of a material to one shared material, and writes what
 * differed into each renderer's property block. OnStart picks the shared material, gathers the
 * renderers and passes each to Unify, which first makes sure that the swap cannot change the look.
 * A renderer that fails a check is left untouched. The pass runs once, so renderers added later
 * keep their materials.
 */
#include "game/presentation/render/material_instancing_unifier.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scenes.h"
#include "game/presentation/config/factory_material.h"

namespace Game {

REGISTER_TYPE(Material_Instancing_Unifier, "Game.Material_Instancing_Unifier", Component);

namespace {

using Entry = PropertyBlock::Entry;

// Values that a renderer keeps as its own; the numbers are for materials without such a property.
const Entry kCarried[] = {
    {ShaderProperty::Id("_Color"), PropertyKind::Color, {1, 1, 1, 1}, {}},
    {ShaderProperty::Id("_MainTex_Tiling"), PropertyKind::Vector, {1, 1, 0, 0}, {}},
    {ShaderProperty::Id("_EmissionColor"), PropertyKind::Color, {0, 0, 0, 1}, {}},
    {ShaderProperty::Id("_BumpScale"), PropertyKind::Float, {1, 0, 0, 0}, {}},
    {ShaderProperty::Id("_TexelsPerUnit"), PropertyKind::Float, {1, 0, 0, 0}, {}},
    {ShaderProperty::Id("_AutoTileScale"), PropertyKind::Float, {1, 0, 0, 0}, {}},
    {ShaderProperty::Id("_EnableShadow"), PropertyKind::Float, {1, 0, 0, 0}, {}},
    {ShaderProperty::Id("_EnableEmission"), PropertyKind::Float, {0, 0, 0, 0}, {}},
};

// Whether the materials differ only in the values above, and not in textures, for example.
bool DiffersOnlyInCarried(const Material& own, const Material& shared) {
  // Only the properties of the first material's shader are walked, which is enough because Unify
  // has already checked that both use the same shader.
  return std::ranges::all_of(own.GetShader()->Properties(), [&](const Shader::Property& property) {
    int id = property.id;
    if (property.kind == PropertyKind::Texture)
      return own.GetTexture(id) == shared.GetTexture(id) &&
             own.GetTextureScale(id) == shared.GetTextureScale(id) &&
             own.GetTextureOffset(id) == shared.GetTextureOffset(id);
    return std::ranges::find(kCarried, id, &Entry::id) != std::end(kCarried) ||
           own.GetVector(id) == shared.GetVector(id);
  });
}

bool Unify(MeshRenderer& renderer, const Shared<Material>& shared) {
  Shared<Material> own = renderer.SharedMaterial();
  // The order matters: the null test comes before the shaders are compared. The test against the
  // shared material keeps renderers that already use it out of the count.
  if (renderer.SharedMaterials().size() != 1 || !own || own == shared ||
      own->GetShader() != shared->GetShader() || !DiffersOnlyInCarried(*own, *shared))
    return false;
  PropertyBlock block = renderer.Block();
  // Each entry is copied, so that filling in a value leaves the table as it is.
  for (Entry entry : kCarried) {
    if (block.Find(entry.id)) continue;  // the renderer's own value hides the material's anyway
    // The value is read from the old material, not the shared one. A variant with _TexelsPerUnit 2
    // thus leaves 2 in the block, even if the shared material says 1.
    if (own->Has(entry.id)) entry.value = own->GetVector(entry.id);
    // All carried values are written, even those equal to the shared material's, so the look no
    // longer depends on that material for them.
    block.Set(entry);
  }
  renderer.SetSharedMaterial(shared);
  renderer.SetBlock(std::move(block));
  return true;
}

}  // namespace

void Material_Instancing_Unifier::Describe(Fields& fields) {
  fields("_sharedMaterial", _sharedMaterial);
  fields("_roots", _roots);
  fields("_logResult", _logResult);
}

std::vector<Ref<MeshRenderer>> Material_Instancing_Unifier::FindRenderers() const {
  if (_roots.empty()) return Scenes::FindAll<MeshRenderer>();
  std::vector<Ref<MeshRenderer>> all;
  for (const Ref<Transform>& root : _roots)
    if (root)
      std::ranges::copy(root->Owner().GetAllInChildren<MeshRenderer>(true),
                        std::back_inserter(all));
  // A renderer below two listed roots is in here twice. The second time it already has the shared
  // material, so it raises the total in the log but not the number unified.
  return all;
}

void Material_Instancing_Unifier::OnStart() {
  Shared<Material> shared = _sharedMaterial ? _sharedMaterial : Factory_Material::AutoTiling();
  if (!shared || !shared->GetShader()) return;
  Stopwatch watch;
  std::vector<Ref<MeshRenderer>> renderers = FindRenderers();
  // The counting does the work: Unify is called once for each renderer, and its result says
  // whether it was changed.
  auto unified = std::ranges::count_if(
      renderers, [&](const Ref<MeshRenderer>& renderer) { return Unify(*renderer, shared); });
  if (_logResult)
    Log::Info("[Material_Instancing_Unifier] Gom " + std::to_string(unified) + "/" +
                  std::to_string(renderers.size()) + " renderer về '" + shared->Name() +
                  "' trong " + NumberText::Format(watch.Milliseconds(), "0.00") +
                  " ms. (So many renderers share that material now.)",
              this);
}

}  // namespace Game
