/*
 * Turns a sprite and a rectangle into mesh pieces. Fill chooses the way: AddPie builds triangles
 * for the round fill directions; otherwise Cut divides the box into one or nine pieces and Keep
 * trims them for a fill along an axis. Positions and texture coordinates are cut together, so a
 * trimmed picture loses a part instead of being squeezed. The setters mark the graphic as changed
 * only when a value really differs.
 */
#include "engine/ui/image.h"

#include <algorithm>

#include "engine/core/type_registry.h"
#include "engine/render/sprite.h"
#include "engine/scene/scene_object.h"
#include "engine/text/graphic_mesh.h"

REGISTER_TYPE(Image, "Image", Graphic).Callable("SetFillAmount", &Image::SetFillAmount);

namespace {

// A box cut by lines, each piece with its share of the picture: one, or nine with borders.
struct Slices {
  int count = 2;  // lines in each direction
  // Line i lies at x[i] and shows u[i]; y and v pair up in the same way. With a count of 2 the
  // last two entries are unused.
  float x[4], y[4], u[4], v[4];
};

// The border holds left, bottom, right and top, in sprite pixels. A sprite size of zero takes the
// plain path, which also avoids dividing by it below.
Slices Cut(const Rect& box, const Rect& uv, Vec4 border, const Vec2& pixels, bool sliced) {
  Slices slices;
  float right = box.x + box.width, top = box.y + box.height;
  float u = uv.x + uv.width, v = uv.y + uv.height;
  if (!sliced || border == Vec4(0) || pixels.x <= 0 || pixels.y <= 0) {
    slices = {2, {box.x, right}, {box.y, top}, {uv.x, u}, {uv.y, v}};
    return slices;
  }
  // Borders that do not fit shrink together.
  float scale = 1;
  // Two borders of 20 in a box 30 wide give 0.75, so each is drawn 15 wide. Both axes share the
  // smaller scale, which keeps the corners in proportion.
  if (border.x + border.z > 0) scale = std::min(scale, box.width / (border.x + border.z));
  if (border.y + border.w > 0) scale = std::min(scale, box.height / (border.y + border.w));
  // A middle that would have to shrink leaves out its own middle: squeezed, its edges would blur.
  Vec2 middle =
      Vec2(box.width - (border.x + border.z) * scale, box.height - (border.y + border.w) * scale) /
      scale;
  // For a sprite 100 wide with borders of 20 in a box 60 wide, the middle has 20 for 60 pixels.
  // Each border grows by 10 to 30, the two fill the box, and sprite pixels 30 to 70 are left out.
  if (middle.x < pixels.x - border.x - border.z) border += Vec4(middle.x, 0, middle.x, 0) * 0.5f;
  if (middle.y < pixels.y - border.y - border.w) border += Vec4(0, middle.y, 0, middle.y) * 0.5f;
  Vec4 edge = border * scale;
  // Texture coordinates per sprite pixel.
  Vec2 share = uv.Size() / pixels;
  slices = {4,
            {box.x, box.x + edge.x, right - edge.z, right},
            {box.y, box.y + edge.y, top - edge.w, top},
            {uv.x, uv.x + border.x * share.x, u - border.z * share.x, u},
            {uv.y, uv.y + border.y * share.y, v - border.w * share.y, v}};
  return slices;
}

// Keeps what lies between two places along one axis.
void Keep(float* place, float* coordinate, int count, float from, float to) {
  // Copies, because the loop at the end overwrites the arrays while the lookup still needs the old
  // lines. Lines at 0, 10, 90 and 100 kept from 0 to 50 become 0, 10, 50 and 50; the coordinate at
  // 50 is halfway between the second and third, and the last piece has no width left.
  float places[4], coordinates[4];
  std::copy_n(place, count, places);
  std::copy_n(coordinate, count, coordinates);
  auto at = [&](float wanted) {
    for (int i = 0; i + 1 < count; ++i) {
      float width = places[i + 1] - places[i];
      if (wanted <= places[i + 1] && width > 0)
        return coordinates[i] +
               (coordinates[i + 1] - coordinates[i]) * (wanted - places[i]) / width;
    }
    return coordinates[count - 1];
  };
  for (int i = 0; i < count; ++i) {
    place[i] = std::clamp(places[i], from, to);
    coordinate[i] = at(place[i]);
  }
}

// A slice of the pie that the box is, from the top on.
void AddPie(GraphicMesh& mesh, const Rect& box, const Rect& uv, float amount, bool clockwise,
            uint32_t color) {
  Vec2 half = box.Size() / 2.0f;
  if (half.x <= 0 || half.y <= 0) return;
  // Angles run clockwise from the top. The corners between start and end become points of their
  // own, or a triangle would cut them off. Half of a square gives 0, 45, 135 and 180 degrees, so
  // three triangles.
  float corner = std::atan2(half.x, half.y), end = amount * 2 * kPi;
  std::vector<float> angles{0};
  for (float angle : {corner, kPi - corner, kPi + corner, 2 * kPi - corner})
    if (angle < end) angles.push_back(angle);
  angles.push_back(end);
  auto vertex = [&](Vec2 point) {
    // Mirrors the place before its share of the picture is taken, so the slice runs the other way
    // round but the picture is not mirrored.
    if (!clockwise) point.x = -point.x;
    Vec2 share = point / box.Size() + 0.5f;
    return CanvasVertex{Vec3(box.Center() + point, 0), uv.Min() + uv.Size() * share, color};
  };
  auto onEdge = [&](float angle) {
    Vec2 way(std::sin(angle), std::cos(angle));
    // Goes from the centre to whichever side is met first. The huge length replaces a division by
    // almost zero when the direction runs along an axis.
    float length = std::min(std::abs(way.x) > 1e-6f ? half.x / std::abs(way.x) : 1e9f,
                            std::abs(way.y) > 1e-6f ? half.y / std::abs(way.y) : 1e9f);
    return way * length;
  };
  for (size_t i = 0; i + 1 < angles.size(); ++i) {
    CanvasVertex next = vertex(onEdge(angles[i + 1]));
    // Four corners are passed, so the triangle repeats its last one.
    mesh.Add({vertex(Vec2(0)), vertex(onEdge(angles[i])), next, next});
  }
}

}  // namespace

void Image::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("sprite", _sprite);
  fields("imageType", _type);  // "type" names the component itself
  fields("fillAmount", _fillAmount);
  fields("fillDirection", _fillDirection);
  fields("keepsAspect", _keepsAspect);
}

void Image::SetSprite(const Shared<Sprite>& sprite) {
  if (_sprite == sprite) return;
  _sprite = sprite;
  MarkChanged();
}
void Image::SetFillAmount(float amount) {
  amount = amount > 0 ? std::min(amount, 1.0f) : 0;  // NaN counts as 0
  if (_fillAmount == amount) return;
  _fillAmount = amount;
  MarkChanged();
}
void Image::SetKeepsAspect(bool keeps) {
  if (_keepsAspect == keeps) return;
  _keepsAspect = keeps;
  MarkChanged();
}

Vec2 Image::NativeSize() const { return _sprite ? _sprite->Size() : Vec2(0); }
void Image::SetNativeSize() {
  if (RectTransform* rect = GetRect(); rect && _sprite) rect->SetSize(NativeSize());
}

// Needs a rectangle, which Fill checks first. The smaller scale makes the whole sprite fit,
// centred: 50 by 50 in a box of 200 by 100 is drawn 100 by 100.
Rect Image::DrawnRect() const {
  Rect box = GetRect()->LocalRect();
  Vec2 pixels = NativeSize();
  if (!_keepsAspect || pixels.x <= 0 || pixels.y <= 0) return box;
  float scale = std::min(box.width / pixels.x, box.height / pixels.y);
  Vec2 size = pixels * scale, corner = box.Center() - size / 2.0f;
  return {corner.x, corner.y, size.x, size.y};
}

void Image::Fill(GraphicMesh& mesh) {
  if (!GetRect()) return;
  if (_color.a <= 0 && !_material) return;  // it only takes hits
  Rect box = DrawnRect();
  Rect uv = _sprite ? _sprite->Coordinates() : Rect{0, 0, 1, 1};
  uint32_t color = PackColor(_color);
  mesh.Use(_sprite ? _sprite->GetTexture() : nullptr, _material);
  // A full amount is drawn like an unfilled picture, without trimming.
  bool filled = _type == ImageType::Filled && _fillAmount < 1;
  if (filled && _fillAmount <= 0) return;
  // Depends on the order of the enum: the two round directions have to stay behind the straight
  // ones.
  if (filled && _fillDirection >= FillDirection::Clockwise)
    return AddPie(mesh, box, uv, _fillAmount, _fillDirection == FillDirection::Clockwise, color);

  Slices slices =
      Cut(box, uv, _sprite ? _sprite->Border() : Vec4(0), NativeSize(), _type != ImageType::Simple);
  if (filled) {
    float right = box.x + box.width, top = box.y + box.height;
    // With an amount of 0.25 and a box from 0 to 200, left to right keeps 0 to 50 and right to
    // left keeps 150 to 200.
    float width = box.width * _fillAmount, height = box.height * _fillAmount;
    switch (_fillDirection) {
      case FillDirection::RightToLeft:
        Keep(slices.x, slices.u, slices.count, right - width, right);
        break;
      case FillDirection::BottomToTop:
        Keep(slices.y, slices.v, slices.count, box.y, box.y + height);
        break;
      case FillDirection::TopToBottom:
        Keep(slices.y, slices.v, slices.count, top - height, top);
        break;
      default: Keep(slices.x, slices.u, slices.count, box.x, box.x + width); break;
    }
  }
  for (int row = 0; row + 1 < slices.count; ++row) {
    for (int column = 0; column + 1 < slices.count; ++column) {
      Rect piece = Rect::FromMinMax({slices.x[column], slices.y[row]},
                                    {slices.x[column + 1], slices.y[row + 1]});
      // Trimming and borders that meet leave pieces without size.
      if (piece.width <= 0 || piece.height <= 0) continue;
      mesh.AddBox(piece,
                  Rect::FromMinMax({slices.u[column], slices.v[row]},
                                   {slices.u[column + 1], slices.v[row + 1]}),
                  color);
    }
  }
}
