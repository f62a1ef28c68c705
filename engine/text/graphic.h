#pragma once

#include "engine/core/maths.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"

class Graphic;
class GraphicMesh;
class Material;

// Draws graphics: the nearest canvas above them.
class GraphicHost {
 public:
  virtual ~GraphicHost() = default;
  virtual void GraphicsJoinedOrLeft() = 0;
  virtual void GraphicChanged() = 0;
  virtual void PreferredSizeChanged(Graphic&) {}
};

// What a canvas shows and a pointer can hit: the base of pictures and texts.
class Graphic : public Component, private TransformWatch {
 public:
  ~Graphic() override;

  const Color& GetColor() const { return _color; }
  void SetColor(const Color& color);
  float Alpha() const { return _color.a; }
  void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }

  const Shared<Material>& GetMaterial() const { return _material; }  // none: the default look
  void SetMaterial(const Shared<Material>& material);

  bool TakesHits() const { return _takesHits; }
  void SetTakesHits(bool takes) { _takesHits = takes; }
  virtual bool IsHitAt(const Vec2& localPoint) const;  // the whole rectangle unless overridden

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnRectChanged() override { MarkChanged(); }

  // For drawing. A graphic writes itself around its rectangle's pivot; the mesh is kept
  // until the graphic says that it has changed.
  virtual void Fill(GraphicMesh& mesh) = 0;
  virtual bool IsOnCanvas() const { return true; }  // else it draws itself
  void MarkChanged();

 protected:
  void OnMoved() override;

  Color _color = Color::White;
  Shared<Material> _material;
  bool _takesHits = true;
  GraphicHost* _host = nullptr;  // set while something shows it
  bool _changed = true, _moved = true;

 private:
  friend class CanvasContent;
};
