#pragma once

#include <string>
#include <vector>

#include "engine/render/highlight.h"
#include "engine/render/material.h"

namespace Game {

// The outline of one model. High-end devices draw it as an effect; elsewhere the model has a
// ready-made outline mesh, or the toon shaders of its materials draw it.
class OutlineController : public Component {
 public:
  static constexpr const char* ShaderPackPrefix = "Toon/";
  static constexpr const char* OutlinePassName = "Always";
  static constexpr const char* OutlineKeyword = "OUTLINE";
  static constexpr const char* OutlineWidthIndependentKeyword = "OUTLINE_WIDTH_INDEPENDENT";
  static constexpr const char* OutlinePassDisabledKeyword = "OUTLINE_PASS_DISABLED";

  void SetActive(bool active);
  void SetOutlineWidth(float width);   // metres
  void SetOutlineEffect(bool active);  // the effect alone

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  const Ref<Highlight>& FindOutlineEffect();
  void SetFallbackOutline(bool active);
  const std::vector<Shared<Material>>& RuntimeOutlineMaterials();
  void ToggleOutline(Material& material, bool active) const;

  Ref<Highlight> _outlineEffect;
  bool _overrideOutlineWidth = false, _overrideOutlineColor = false;
  float _outlineWidth = 0.05f;
  Color _outlineColor = Color::Black;
  Ref<SceneObject> _outlineMeshObject;
  // The model's own, collected when an outline is first wanted.
  std::vector<Shared<Material>> _runtimeOutlineMaterials;
  bool _runtimeMaterialsResolved = false;
};

// Names the ready-made outline mesh of a model, and for the art tools how it is made.
class OutlineMeshBaker : public Component {
 public:
  const Ref<SceneObject>& OutlineObject() const { return _outlineObject; }
  std::string SavePath() const;

  void Describe(Fields& fields) override;

 private:
  Ref<Transform> _root;  // parent of the meshes
  std::string _saveFolder = "Meshes/Outline", _fileName = "Outline_Combined";
  Shared<Material> _outlineMaterial;
  std::string _outlineObjectName = "OutlineMesh";
  bool _smoothNormals = true;
  Ref<SceneObject> _outlineObject;
};

}  // namespace Game
