/*
 * Saves the settings of an outline and keeps the component in RenderWorld's list of highlights
 * from OnEnable until OnDisable.
 */
#include "engine/render/highlight.h"

#include "engine/core/type_registry.h"
#include "engine/render/render_world.h"

REGISTER_TYPE(Highlight, "Highlight", Component);

void Highlight::Describe(Fields& fields) {
  fields("highlighted", _highlighted);
  fields("width", _width);
  fields("color", _color);
}
void Highlight::OnEnable() { RenderWorld::Join(RenderWorld::All().highlights, this); }
void Highlight::OnDisable() { RenderWorld::Leave(RenderWorld::All().highlights, this); }
