#pragma once

#include <optional>

#include "engine/render/renderer.h"

// A piece of a texture to show flat: in the world by SpriteRenderer, on canvases by Image. From
// a .sprite.json file; a field that takes a sprite also takes a whole picture ("ui/coin.png").
class Sprite : public Asset {
 public:
  static Shared<Sprite> Make(Shared<Texture> texture);          // all of it
  static Shared<Sprite> Whole(const Shared<Texture>& texture);  // the same sprite each time

  const Shared<Texture>& GetTexture() const { return _texture; }
  const Rect& TextureRect() const { return _rect; }  // pixels from the lower left
  void SetTextureRect(const Rect& rect) { _rect = rect; }
  Rect Coordinates() const;                     // the same in shares of the texture
  Vec2 Size() const { return _rect.Size(); }    // in pixels
  const Vec2& Pivot() const { return _pivot; }  // shares of the size
  void SetPivot(const Vec2& pivot) { _pivot = pivot; }
  const Vec4& Border() const { return _border; }  // left, bottom, right, top in pixels
  float PixelsPerUnit() const { return _pixelsPerUnit; }
  void SetPixelsPerUnit(float pixels) { _pixelsPerUnit = pixels; }

  void Describe(Fields& fields) override;
  void OnLoaded() override;

 private:
  Shared<Texture> _texture;
  Rect _rect{0, 0, 0, 0};  // empty in a file: the whole texture
  Vec2 _pivot{0.5f, 0.5f};
  Vec4 _border{0, 0, 0, 0};
  float _pixelsPerUnit = 100;
};

template <>
struct FieldTypeOf<Shared<Sprite>> : TypedField<Shared<Sprite>> {
  FieldTypeOf() : TypedField(FieldKind::Asset, "Sprite") {}
  Object* GetObject(const void* value) const override { return In(value).Get(); }
  bool SetAsset(void* value, const Shared<Asset>& asset) const override;
  void SetStandIn(void* value) const override { In(value) = Sprite::Whole(Texture::Checkered()); }
};

// Shows a sprite in the world, facing along -z of its object.
class SpriteRenderer : public Renderer {
 public:
  const Shared<Sprite>& GetSprite() const { return _sprite; }
  void SetSprite(Shared<Sprite> sprite);
  const Color& GetColor() const { return _color; }
  void SetColor(const Color& color) { _color = color; }
  Vec2 Size() const;  // in metres; the sprite's own until another is set
  void SetSize(const Vec2& size);
  void SetBillboard(bool on) { _billboard = on; }  // turns to the camera

  Bounds LocalBounds() const override;
  void Describe(Fields& fields) override;
  void Collect(DrawList& list) override;

 private:
  Shared<Sprite> _sprite;
  Color _color = Color::White;
  std::optional<Vec2> _size;
  bool _billboard = false;
};
