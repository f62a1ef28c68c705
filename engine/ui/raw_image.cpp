/*
 * Draws a texture, or the part of it that a rectangle picks, as one tinted box. The setters mark
 * the graphic changed only when the new value differs, and Fill adds nothing while there is no
 * rectangle.
 */
#include "engine/ui/raw_image.h"

#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/text/graphic_mesh.h"

REGISTER_TYPE(RawImage, "RawImage", Graphic);

void RawImage::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("texture", _texture);
  fields("textureRect", _textureRect);
}

void RawImage::SetTexture(const Shared<Texture>& texture) {
  if (_texture == texture) return;
  _texture = texture;
  MarkChanged();
}

void RawImage::SetTextureRect(const Rect& rect) {
  if (_textureRect == rect) return;
  _textureRect = rect;
  MarkChanged();
}

void RawImage::Fill(GraphicMesh& mesh) {
  if (!GetRect()) return;
  mesh.Use(_texture, _material);
  mesh.AddBox(GetRect()->LocalRect(), _textureRect, PackColor(_color));
}
