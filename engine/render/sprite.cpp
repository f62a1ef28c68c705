/*
 * Cuts flat pieces out of textures and hands them to the draw list as four coloured corners. A
 * sprite keeps its piece in pixels, and Coordinates turns that into shares of the texture. Collect
 * joins these shares with the renderer's size, the pivot and the transform to place the corners.
 */
#include "engine/render/sprite.h"

#include <algorithm>
#include <map>

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/draw_list.h"

REGISTER_TYPE(Sprite, "Sprite", Asset);
REGISTER_TYPE(SpriteRenderer, "SpriteRenderer", Renderer);

namespace {

// Weak, so that the map keeps no sprite alive; Whole fills an entry again when its sprite is gone.
RunStatic<std::map<uint32_t, std::weak_ptr<Sprite>>> s_whole;  // by texture

}  // namespace

Shared<Sprite> Sprite::Make(Shared<Texture> texture) {
  auto sprite = Shared<Sprite>::Make();
  if (texture) sprite->SetName(texture->Name());
  sprite->_texture = std::move(texture);
  // Clamps the texture and fills the rect, which is still empty here.
  sprite->OnLoaded();
  return sprite;
}

Shared<Sprite> Sprite::Whole(const Shared<Texture>& texture) {
  if (!texture) return nullptr;
  std::weak_ptr<Sprite>& known = (*s_whole)[texture->Id()];
  if (auto sprite = known.lock()) return Shared<Sprite>(sprite);
  Shared<Sprite> sprite = Make(texture);
  known = sprite.Pointer();
  return sprite;
}

void Sprite::OnLoaded() {
  if (!_texture) return;
  _texture->SetWrap(TextureWrap::Clamp);  // or a line of the lower edge shows at the upper one
  if (_rect.width <= 0 || _rect.height <= 0)
    _rect = {0, 0, static_cast<float>(_texture->Width()), static_cast<float>(_texture->Height())};
}

Rect Sprite::Coordinates() const {
  if (!_texture || _texture->Width() == 0) return {0, 0, 1, 1};
  auto width = static_cast<float>(_texture->Width()),
       height = static_cast<float>(_texture->Height());
  // A rect of 32, 0, 32, 64 in a texture of 128 x 64 gives 0.25, 0, 0.25, 1.
  return {_rect.x / width, _rect.y / height, _rect.width / width, _rect.height / height};
}

void Sprite::Describe(Fields& fields) {
  fields("texture", _texture);
  fields("rect", _rect);
  fields("pivot", _pivot);
  fields("border", _border);
  fields("pixelsPerUnit", _pixelsPerUnit);
}

bool FieldTypeOf<Shared<Sprite>>::SetAsset(void* value, const Shared<Asset>& asset) const {
  Shared<Sprite> sprite = asset.As<Sprite>();
  // An asset that is neither sprite nor picture empties the field and returns false; no asset at
  // all empties it and returns true.
  if (!sprite) sprite = Sprite::Whole(asset.As<Texture>());
  In(value) = sprite;
  return !asset || sprite;
}

void SpriteRenderer::SetSprite(Shared<Sprite> sprite) {
  _sprite = std::move(sprite);
  BoundsChanged();
}

Vec2 SpriteRenderer::Size() const {
  if (_size) return *_size;
  // 200 x 100 pixels at 100 per unit are 2 x 1 metres; the lower limit keeps 0 from dividing.
  return _sprite ? _sprite->Size() / std::max(0.0001f, _sprite->PixelsPerUnit()) : Vec2(1, 1);
}

void SpriteRenderer::SetSize(const Vec2& size) {
  _size = size;
  BoundsChanged();
}

Bounds SpriteRenderer::LocalBounds() const {
  Vec2 size = Size(), pivot = _sprite ? _sprite->Pivot() : Vec2(0.5f, 0.5f);
  Vec2 middle = size * (Vec2(0.5f, 0.5f) - pivot);
  // A billboard turns, so its box reaches half the diagonal along each axis: 2.5 for a size of 3 x
  // 4.
  float half = glm::length(size) * 0.5f;
  return {Vec3(middle, 0), _billboard ? Vec3(half) : Vec3(size * 0.5f, 0)};
}

void SpriteRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("sprite", _sprite);
  fields("color", _color);
  fields("billboard", _billboard);
}

void SpriteRenderer::Collect(DrawList& list) {
  if (!_sprite || list.IsForShadows()) return;
  const Transform& transform = GetTransform();
  Vec3 right = transform.VectorToWorld(kRight), up = transform.VectorToWorld(kUp);
  // Only the directions come from the camera; the lengths keep the object's scale.
  if (_billboard) {
    right = list.GetView().right * glm::length(right);
    up = list.GetView().up * glm::length(up);
  }
  const Vec2 size = Size();
  const Rect part = _sprite->Coordinates();
  auto corner = [&](const Vec2& share) {
    // The pivot lands on the object's position: with a middle pivot and a size of 2 x 1, share (1,
    // 1) lies at (1, 0.5).
    const Vec2 place = (share - _sprite->Pivot()) * size;
    return CanvasVertex{transform.Position() + right * place.x + up * place.y,
                        part.Min() + share * part.Size(), PackColor(_color)};
  };
  const std::array corners{corner({0, 0}), corner({0, 1}), corner({1, 1}), corner({1, 0})};
  std::ranges::copy(corners,
                    list.AddRectangles(*this, SharedMaterial(), _sprite->GetTexture().Get(),
                                       WorldBounds().center, 1)
                        .begin());
}
