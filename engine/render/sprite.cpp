#include "engine/render/sprite.h"

#include <algorithm>
#include <map>

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/draw_list.h"

REGISTER_TYPE(Sprite, "Sprite", Asset);
REGISTER_TYPE(SpriteRenderer, "SpriteRenderer", Renderer);

namespace {

RunStatic<std::map<uint32_t, std::weak_ptr<Sprite>>> s_whole;  // by texture

// Where a piece begins and ends, in metres and in shares of the texture. Corners of a sliced
// sprite keep their size, a tiled one repeats its middle.
struct Line {
  float place, share;
};
using Piece = std::pair<Line, Line>;
struct Pieces {
  std::vector<Piece> columns, rows;
};
RunStatic<Pieces> s_pieces;  // kept for its memory

}  // namespace

Shared<Sprite> Sprite::Make(Shared<Texture> texture) {
  auto sprite = Shared<Sprite>::Make();
  if (texture) sprite->SetName(texture->Name());
  sprite->_texture = std::move(texture);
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
  if (!sprite) sprite = Sprite::Whole(asset.As<Texture>());
  In(value) = sprite;
  return !asset || sprite;
}

void SpriteRenderer::SetSprite(Shared<Sprite> sprite) {
  _sprite = std::move(sprite);
  BoundsChanged();
}

Vec2 SpriteRenderer::Size() const {
  if (_drawMode != SpriteDrawMode::Simple || !_sprite) return _size;
  return _sprite->Size() / std::max(0.0001f, _sprite->PixelsPerUnit());
}

void SpriteRenderer::SetSize(const Vec2& size) {
  _size = size;
  BoundsChanged();
}

Bounds SpriteRenderer::LocalBounds() const {
  Vec2 size = Size(), pivot = _sprite ? _sprite->Pivot() : Vec2(0.5f, 0.5f);
  Vec2 middle = size * (Vec2(0.5f, 0.5f) - pivot);
  float half = glm::length(size) * 0.5f;
  return {Vec3(middle, 0), _billboard ? Vec3(half) : Vec3(size * 0.5f, 0)};
}

void SpriteRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("sprite", _sprite);
  fields("color", _color);
  fields("drawMode", _drawMode);
  fields("size", _size);
  fields("flipX", _flipX);
  fields("billboard", _billboard);
}

void SpriteRenderer::Collect(DrawList& list) {
  if (!_sprite || list.IsForShadows()) return;
  Rect part = _sprite->Coordinates();
  Vec2 size = Size(), pixels = glm::max(_sprite->Size(), Vec2(1, 1));
  const Vec4& border = _sprite->Border();
  float unit = std::max(0.0001f, _sprite->PixelsPerUnit());
  auto& [columns, rows] = *s_pieces;
  columns.clear();
  rows.clear();
  auto cut = [&](float length, float texels, float low, float high, float begin, float share,
                 std::vector<Piece>& pieces) {
    auto shareAt = [&](float texel) { return begin + share * texel / texels; };
    if (_drawMode == SpriteDrawMode::Simple) {
      pieces.push_back({{0, begin}, {length, begin + share}});
      return;
    }
    float lowSize = low / unit, highSize = high / unit;
    if (lowSize + highSize > length) {
      float shrink = length / (lowSize + highSize);
      lowSize *= shrink, highSize *= shrink;
    }
    if (lowSize > 0) pieces.push_back({{0, shareAt(0)}, {lowSize, shareAt(low)}});
    float middle = (texels - low - high) / unit, end = length - highSize;
    if (_drawMode == SpriteDrawMode::Sliced || middle <= 0) {
      pieces.push_back({{lowSize, shareAt(low)}, {end, shareAt(texels - high)}});
    } else {
      for (float at = lowSize; at < end && pieces.size() < 256; at += middle) {
        float to = std::min(at + middle, end);
        pieces.push_back({{at, shareAt(low)}, {to, shareAt(low + (to - at) * unit)}});
      }
    }
    if (highSize > 0) pieces.push_back({{end, shareAt(texels - high)}, {length, shareAt(texels)}});
  };
  cut(size.x, pixels.x, border.x, border.z, part.x, part.width, columns);
  cut(size.y, pixels.y, border.y, border.w, part.y, part.height, rows);

  const Transform& transform = GetTransform();
  Vec3 origin = transform.Position();
  Vec3 right = transform.VectorToWorld(kRight), up = transform.VectorToWorld(kUp);
  if (_billboard) {
    right = list.GetView().right * glm::length(right);
    up = list.GetView().up * glm::length(up);
  }
  Vec2 pivot = _sprite->Pivot() * size;
  size_t pieces = columns.size() * rows.size();
  DrawList::Patch patch = list.AddPatch(*this, SharedMaterial(), _sprite->GetTexture().Get(),
                                        WorldBounds().center, pieces * 4, pieces * 6);
  uint32_t color = PackColor(_color);
  size_t made = 0;
  for (const auto& [bottom, top] : rows)
    for (const auto& [left, end] : columns) {
      const Piece corners[] = {{left, bottom}, {left, top}, {end, top}, {end, bottom}};
      for (size_t i = 0; i < 4; ++i) {
        const auto& [x, y] = corners[i];
        float across = _flipX ? size.x - x.place : x.place;
        patch.vertices[made * 4 + i] = {
            origin + right * (across - pivot.x) + up * (y.place - pivot.y),
            {x.share, y.share},
            color,
            {0, 0}};
      }
      uint32_t first = patch.firstVertex + static_cast<uint32_t>(made) * 4;
      const uint32_t indices[] = {first, first + 1, first + 2, first, first + 2, first + 3};
      std::ranges::copy(indices, patch.indices.begin() + static_cast<std::ptrdiff_t>(made * 6));
      ++made;
    }
}
