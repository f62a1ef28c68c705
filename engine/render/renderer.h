#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/core/event.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene/scene_object.h"

class DrawList;

// What cameras show of an object. It is drawn while it is enabled and its object is active.
class Renderer : public Component, private TransformWatch {
 public:
  Renderer();
  ~Renderer() override;

  // One for each sub-mesh; other renderers may use them, too. Setting them drops own copies.
  const std::vector<Shared<Material>>& SharedMaterials() const { return _materials; }
  void SetSharedMaterials(std::vector<Shared<Material>> materials);
  Shared<Material> SharedMaterial(int slot = 0) const;  // none for a slot that is not there
  void SetSharedMaterial(Shared<Material> material, int slot = 0);

  // The first call copies the materials for this renderer alone; changes then show here only.
  const std::vector<Shared<Material>>& OwnMaterials();
  Shared<Material> OwnMaterial(int slot = 0);

  // Values that win over the materials', for this renderer. Reading gives a copy, setting
  // replaces all of them, clearing restores the look.
  const PropertyBlock& Block() const { return _block; }
  void SetBlock(PropertyBlock block);

  bool CastsShadow() const { return _castsShadow; }
  void SetCastsShadow(bool on) { _castsShadow = on; }
  bool ReceivesShadow() const { return _receivesShadow; }
  void SetReceivesShadow(bool on) { _receivesShadow = on; }
  int SortingOrder() const { return _sortingOrder; }  // among equal queues, lower first
  void SetSortingOrder(int order) { _sortingOrder = order; }

  virtual Bounds LocalBounds() const = 0;
  virtual Bounds WorldBounds() const;  // right for inactive objects too

  // Whether any camera saw it in the last frame, also when no device draws. Disabled is unseen.
  bool IsSeen() const { return _isSeen; }
  Event<bool> seenChanged;  // after drawing, at most once a frame

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

  // Whether it is below a figure that hides what it carries.
  bool IsHidden() const;

  // For the engine: adds what a camera should draw of it.
  virtual void Collect(DrawList& list) = 0;

 protected:
  void BoundsChanged();
  bool IsInWorld() const { return _place >= 0; }  // from OnEnable to OnDisable

  std::vector<Shared<Material>> _materials;

 private:
  friend class RenderWorld;
  void OnMoved() override;

  PropertyBlock _block;
  bool _ownsMaterials = false;
  bool _castsShadow = true, _receivesShadow = true;
  bool _isSeen = false;
  bool _moved = false;  // the place known to the render world is out of date
  int _sortingOrder = 0;
  int _place = -1;  // in the render world
};

// Shows a mesh at its object's place.
class MeshRenderer : public Renderer {
 public:
  const Shared<Mesh>& GetMesh() const { return _mesh; }
  void SetMesh(Shared<Mesh> mesh);

  Bounds LocalBounds() const override;
  void Describe(Fields& fields) override;
  void Collect(DrawList& list) override;

 private:
  Shared<Mesh> _mesh;
};

// Shows a mesh of rigid parts, each following a transform: characters. The transforms are found
// by the parts' names below the root. Mesh and materials can be swapped while it lives.
class BodyRenderer : public Renderer {
 public:
  const Shared<Mesh>& GetMesh() const { return _mesh; }
  void SetMesh(Shared<Mesh> mesh);
  const Ref<Transform>& Root() const { return _root; }  // none: its own object

  const std::vector<Ref<Transform>>& Parts();  // in the mesh's order; none where one is missing
  Ref<Transform> FindPart(std::string_view name);
  const std::vector<Mat4>& Poses() const { return _poses; }  // of the parts when last drawn
  // Makes the transforms that the mesh names and the model does not have yet, at rest. Happens by
  // itself when it is enabled.
  void MakeParts();

  // Hides everything that hangs on it: items, wings, effects. The body itself stays visible.
  void SetHidesCarried(bool on);

  Bounds LocalBounds() const override;
  Bounds WorldBounds() const override;  // of the pose it has now
  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void Collect(DrawList& list) override;

 private:
  void FindParts();

  Shared<Mesh> _mesh;
  Ref<Transform> _root;
  std::vector<Ref<Transform>> _parts;
  std::vector<Mat4> _poses;
  bool _partsFound = false;
  bool _hidesCarried = false;
};

// Draws a mesh's first sub-mesh once for each matrix in this frame, without objects. Far ones are
// drawn with fewer triangles.
struct MeshBatch {
  Shared<Mesh> mesh;
  Shared<Material> material;
  std::span<const Mat4> matrices;  // has to stay valid until the frame is drawn
  int layer = 0;
  bool castsShadow = false, receivesShadow = false;
};
void DrawMeshes(const MeshBatch& batch);
