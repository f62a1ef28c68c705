#pragma once

#include "engine/text/graphic.h"

class Texture;

// A texture on a canvas, or any part of it.
class RawImage : public Graphic {
 public:
  const Shared<Texture>& GetTexture() const { return _texture; }
  void SetTexture(const Shared<Texture>& texture);
  const Rect& TextureRect() const { return _textureRect; }  // 0 to 1; beyond it the texture repeats
  void SetTextureRect(const Rect& rect);

  void Describe(Fields& fields) override;
  void Fill(GraphicMesh& mesh) override;

 private:
  Shared<Texture> _texture;
  Rect _textureRect{0, 0, 1, 1};
};
