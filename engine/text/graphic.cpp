/*
 * Holds what pictures and texts share: colour, material, the plain hit test and the flags that ask
 * for a new drawing. Setters and moves raise a flag first and then tell the host, if one shows the
 * graphic. Enabling starts the watch on the transform and disabling ends it.
 */
#include "engine/text/graphic.h"

#include "engine/core/fields.h"
#include "engine/core/type_registry.h"
#include "engine/render/material.h"
#include "engine/scene/scene_object.h"

REGISTER_TYPE(Graphic, "Graphic");

Graphic::~Graphic() = default;

void Graphic::Describe(Fields& fields) {
  fields("color", _color);
  fields("material", _material);
  fields("takesHits", _takesHits);
}

void Graphic::SetColor(const Color& color) {
  if (_color == color) return;
  _color = color;
  MarkChanged();
}

void Graphic::SetMaterial(const Shared<Material>& material) {
  if (_material == material) return;
  _material = material;
  MarkChanged();
}

bool Graphic::IsHitAt(const Vec2& localPoint) const {
  RectTransform* rect = GetRect();
  return rect && rect->LocalRect().Contains(localPoint);
}

void Graphic::OnEnable() {
  GetTransform().AddWatch(*this);
  // Moves made while the watch was off went unseen, so the position has to count as new.
  _changed = _moved = true;
  if (Ref<GraphicHost> host = GetInParents<GraphicHost>()) host->GraphicsJoinedOrLeft();
}

void Graphic::OnDisable() {
  GetTransform().RemoveWatch(*this);
  if (_host) _host->GraphicsJoinedOrLeft();
  _host = nullptr;
}

void Graphic::MarkChanged() {
  _changed = true;
  if (_host) _host->GraphicChanged();
}

void Graphic::OnMoved() {
  _moved = true;
  if (_host) _host->GraphicChanged();
}
