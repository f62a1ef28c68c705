/*
 * Switches the outline of a model on and off and sets its width, by one of three ways. SetActive
 * picks the way on each call: the Highlight effect if the device uses it and the model has one,
 * else the baked mesh object, else the outline pass of the model's toon materials. Those materials
 * are gathered once and cached, and ToggleOutline then writes their properties, pass and keywords
 * together. The baker component holds no drawing logic; OnCreate only takes the mesh object from
 * it.
 */
#include "game/presentation/render/outline_controller.h"

#include <algorithm>
#include <limits>

#include "engine/core/type_registry.h"
#include "game/presentation/device/device.h"

namespace Game {

REGISTER_TYPE(OutlineController, "Game.OutlineController", Component);
REGISTER_TYPE(OutlineMeshBaker, "Game.OutlineMeshBaker", Component);

namespace {

const int kOutline = ShaderProperty::Id("_Outline");
const int kWidth = ShaderProperty::Id("_OutlineWidth");
const int kColor = ShaderProperty::Id("_OutlineColor");
const int kWidthIndependent = ShaderProperty::Id("_OutlineWidthIndependent");
const int kStencilTest = ShaderProperty::Id("_OutlineComp");
const int kStencilGroup = ShaderProperty::Id("_OutlineGroup");
const int kStencilWrite = ShaderProperty::Id("_OutlinePass");

// The tolerance grows with the larger value, about 0.000006 around 6, and has a tiny floor so that
// 0 equals 0 under the strict comparison. Against 0 only values that are practically 0 pass.
bool Approximately(float a, float b) {
  float largest = std::max(std::abs(a), std::abs(b));
  return std::abs(a - b) < std::max(1e-6f * largest, 8 * std::numeric_limits<float>::denorm_min());
}

// An outline that shows only outside its model needs a stencil group to tell the two apart.
void SynchroniseStencil(Material& material) {
  constexpr float kNotEqual = 6, kKeep = 0, kReplace = 2;
  if (!material.Has(kStencilTest) || !material.Has(kStencilWrite)) return;
  // With any other comparison the outline does not depend on the group, so the stencil is left as
  // it is.
  if (!Approximately(material.GetFloat(kStencilTest), kNotEqual))
    return material.SetFloat(kStencilWrite, kKeep);
  // Group 0 is replaced by 1, while a group already chosen on the material is kept.
  if (material.Has(kStencilGroup) && Approximately(material.GetFloat(kStencilGroup), 0))
    material.SetFloat(kStencilGroup, 1);
  material.SetFloat(kStencilWrite, kReplace);
}

}  // namespace

void OutlineController::Describe(Fields& fields) {
  fields("_outlineEffect", _outlineEffect);
  fields("_overrideOutlineWidth", _overrideOutlineWidth);
  fields("_outlineWidth", _outlineWidth);
  fields("_overrideOutlineColor", _overrideOutlineColor);
  fields("_outlineColor", _outlineColor);
  fields("_outlineMeshObject", _outlineMeshObject);
}

void OutlineController::OnCreate() {
  // A mesh object set in the scene wins over the one the baker names.
  if (_outlineMeshObject) return;
  if (Ref<OutlineMeshBaker> baker = GetInChildren<OutlineMeshBaker>(true))
    _outlineMeshObject = baker->OutlineObject();
}

const Ref<Highlight>& OutlineController::FindOutlineEffect() {
  if (!_outlineEffect) _outlineEffect = GetInChildren<Highlight>(true);
  return _outlineEffect;
}

void OutlineController::SetActive(bool active) {
  // Both ways are always told, so the one not chosen is switched off. On a lesser device
  // SetActive(true) gives the fallback true and the effect false, even if the model has a
  // Highlight.
  bool hasEffect = Device::UseOutlineEffect() && FindOutlineEffect();
  SetFallbackOutline(active && !hasEffect);
  SetOutlineEffect(active && hasEffect);
}

void OutlineController::SetOutlineEffect(bool active) {
  const Ref<Highlight>& effect = FindOutlineEffect();
  if (!effect) return;
  effect->SetHighlighted(active);
  effect->SetEnabled(active);
}

void OutlineController::SetOutlineWidth(float width) {
  _outlineWidth = width;
  // Remembered as well as applied, because ToggleOutline writes the width again each time the
  // shader outline is switched on.
  _overrideOutlineWidth = true;
  if (Device::UseOutlineEffect() && FindOutlineEffect()) return _outlineEffect->SetWidth(width);
  for (const Shared<Material>& material : RuntimeOutlineMaterials())
    material->SetFloat(kWidth, width);
}

void OutlineController::SetFallbackOutline(bool active) {
  if (_outlineMeshObject) return _outlineMeshObject->SetActive(active);
  // Materials are collected only for switching on. Switching off an outline that was never wanted
  // finds an empty list and makes no material copies.
  if (active) RuntimeOutlineMaterials();
  for (const Shared<Material>& material : _runtimeOutlineMaterials)
    ToggleOutline(*material, active);
}

const std::vector<Shared<Material>>& OutlineController::RuntimeOutlineMaterials() {
  // The flag is set before the search and not derived from the list, so a model without toon
  // materials is searched only once too. Renderers added to the model later are not picked up.
  if (std::exchange(_runtimeMaterialsResolved, true)) return _runtimeOutlineMaterials;
  for (const Ref<Renderer>& renderer : Owner().GetAllInChildren<Renderer>(true))
    for (const Shared<Material>& material : renderer->OwnMaterials())
      if (material && material->ShaderName().starts_with(ShaderPackPrefix))
        _runtimeOutlineMaterials.push_back(material);
  return _runtimeOutlineMaterials;
}

void OutlineController::ToggleOutline(Material& material, bool active) const {
  material.SetFloat(kOutline, active ? 1 : 0);
  material.SetPass(OutlinePassName, active);
  material.SetKeyword(OutlineKeyword, active);
  material.SetKeyword(OutlinePassDisabledKeyword, !active);
  // Width independence is a choice of the material: the keyword needs the property to exist and to
  // be exactly 1.
  material.SetKeyword(
      OutlineWidthIndependentKeyword,
      active && material.Has(kWidthIndependent) && material.GetFloat(kWidthIndependent) == 1);
  // The stencil and the overrides matter only to a visible outline, so switching off leaves their
  // last values in the material.
  if (!active) return;
  SynchroniseStencil(material);
  if (_overrideOutlineWidth) material.SetFloat(kWidth, _outlineWidth);
  if (_overrideOutlineColor) material.SetColor(kColor, _outlineColor);
}

void OutlineMeshBaker::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_saveFolder", _saveFolder);
  fields("_fileName", _fileName);
  fields("_outlineMaterial", _outlineMaterial);
  fields("_outlineObjectName", _outlineObjectName);
  fields("_smoothNormals", _smoothNormals);
  fields("_outlineObject", _outlineObject);
}

std::string OutlineMeshBaker::SavePath() const {
  std::string folder = _saveFolder.empty() ? "Assets" : _saveFolder;
  std::ranges::replace(folder, '\\', '/');
  // Cuts trailing slashes, so that the one added below is the only separator: "A\B//" becomes
  // "A/B//" and then "A/B".
  folder.erase(folder.find_last_not_of('/') + 1);
  return folder + "/" + (_fileName.empty() ? "Outline_Combined" : _fileName) + ".asset";
}

}  // namespace Game
