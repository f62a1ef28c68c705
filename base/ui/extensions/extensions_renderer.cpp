/*
 * Resizes rendered objects and works out the sizes and texture places of sprites. A resize reads
 * the renderer's box in the world, divides the target by it and multiplies the local scale by that
 * ratio, so the box has to be measured before the scale is written. The sprite functions start
 * from the size in pixels, the pixels per unit, the pivot and the texture coordinates, and leave
 * the sprite unchanged. Nothing is kept between calls.
 */
#include "base/ui/extensions/extensions_renderer.h"

#include <algorithm>

#include "base/ui/extensions/extensions_vector.h"
#include "engine/core/log.h"

namespace ExtensionsRenderer {
namespace {

// One side that differs from 0 is enough: a flat plane has a size, an empty box has none.
bool HasSize(const Vec3& size) { return !NearlyEqual(size, Vec3(0)); }

// Scales a transform so that a box of this size gets the target size.
void Stretch(Transform& transform, const Vec3& size, const Vec3& targetSize) {
  if (!HasSize(size)) return;
  Vec3 scale = transform.LocalScale();
  // The factor is relative to what is shown now, so a parent's scale needs no extra care: a local
  // scale of 3 that shows 6 m becomes 1 for a target of 2 m. A side of 0 is left out, since
  // dividing by it would put infinity or NaN into the scale.
  for (int axis = 0; axis < 3; ++axis)
    if (size[axis] != 0) scale[axis] *= targetSize[axis] / size[axis];
  transform.SetLocalScale(scale);
}

}  // namespace

void SetSize(Renderer& renderer, const Vec3& targetSize) {
  Stretch(renderer.GetTransform(), GetWorldSize(renderer), targetSize);
}

void SetSize(Renderer& renderer, float x, float y, float z) { SetSize(renderer, {x, y, z}); }

void SetSizeXZ(Renderer& renderer, float x, float z) {
  SetSize(renderer, {x, GetWorldSize(renderer).y, z});
}

// The box changes about the parent's position, and whatever else hangs below the parent is scaled
// with it. Without a parent the size stays and an error is logged.
void SetSizeWithParentPivot(Renderer& renderer, const Vec3& targetSize) {
  if (Transform* parent = renderer.GetTransform().Parent())
    Stretch(*parent, GetWorldSize(renderer), targetSize);
  else
    Log::Error("Object has no parent. This function requires a parent to scale.", &renderer);
}

// Scaling works about the object's origin, which need not be the middle of its box. With the
// origin at the left edge, going from 2 m to 4 m moves the middle from 1 to 2, and the last step
// takes that 1 m back.
void SetSizeKeepCenter(Renderer& renderer, const Vec3& targetSize) {
  Vec3 center = GetWorldCenter(renderer);
  SetSize(renderer, targetSize);
  Transform& transform = renderer.GetTransform();
  transform.SetPosition(transform.Position() + center - GetWorldCenter(renderer));
}

void FitInsideBox(Renderer& renderer, const Vec3& maxBoxSize) {
  Vec3 size = GetWorldSize(renderer);
  if (!HasSize(size)) return;
  // The tightest side decides: a 2 x 4 x 1 box in a limit of 1 x 1 x 1 gives 0.5, 0.25 and 1, so
  // 0.25 applies to all axes. A box smaller than the limit grows until it touches.
  float factor = std::numeric_limits<float>::max();
  for (int axis = 0; axis < 3; ++axis)
    if (size[axis] != 0) factor = std::min(factor, maxBoxSize[axis] / size[axis]);
  Transform& transform = renderer.GetTransform();
  transform.SetLocalScale(transform.LocalScale() * factor);
}

void ResetSize(Renderer& renderer) { renderer.GetTransform().SetLocalScale(Vec3(1)); }
Vec3 GetWorldSize(const Renderer& renderer) { return renderer.WorldBounds().Size(); }
Vec3 GetWorldCenter(const Renderer& renderer) { return renderer.WorldBounds().center; }

}  // namespace ExtensionsRenderer

namespace ExtensionsSprite {

float GetWidth(const Sprite& sprite) { return sprite.Size().x / sprite.PixelsPerUnit(); }
float GetHeight(const Sprite& sprite) { return sprite.Size().y / sprite.PixelsPerUnit(); }
float GetAspectRatio(const Sprite& sprite) { return GetWidth(sprite) / GetHeight(sprite); }

Vec3 GetScale(const Sprite& sprite, const Vec2& desireSize, bool preserveAspect) {
  Vec2 scale = desireSize / Vec2(GetWidth(sprite), GetHeight(sprite));
  // The larger factor fills the wanted area and lets the picture stick out along the other axis;
  // the smaller one would leave a gap.
  if (preserveAspect) scale = Vec2(std::max(scale.x, scale.y));
  return {scale, 1};
}

Vec3 GetScale(const Sprite& sprite, float desireWidth, float desireHeight, bool preserveAspect) {
  return GetScale(sprite, {desireWidth, desireHeight}, preserveAspect);
}

float GetFixedHeight(const Sprite& sprite, float width) { return width / GetAspectRatio(sprite); }
float GetFixedWidth(const Sprite& sprite, float height) { return height * GetAspectRatio(sprite); }

Vec2 GetWorldSize(const Sprite& sprite, const Transform& transform) {
  return Vec2(GetWidth(sprite), GetHeight(sprite)) * Vec2(transform.WorldScale());
}

Vec2 GetPivotInPixels(const Sprite& sprite) { return sprite.Pivot() * sprite.Size(); }
Vec2 NormalizedPivot(const Sprite& sprite) { return sprite.Pivot(); }

void GetUVs(const Shared<Sprite>& sprite, Vec2& uv0, Vec2& uvSize) {
  if (!sprite) return;
  Rect place = sprite->Coordinates();
  uv0 = place.Min();
  uvSize = place.Size();
}

void GetUVs(const Sprite& sprite, float& left, float& top, float& right, float& bottom, bool flipX,
            bool flipY) {
  Rect place = sprite.GetTexture() ? sprite.Coordinates() : Rect();
  left = place.Min().x;
  bottom = place.Min().y;
  right = place.Max().x;
  top = place.Max().y;
  if (flipX) std::swap(left, right);
  if (flipY) std::swap(top, bottom);
}

void GetUVs(const Sprite& sprite, Vec2& uv0, Vec2& uv1, Vec2& uv2, Vec2& uv3) {
  float left, top, right, bottom;
  GetUVs(sprite, left, top, right, bottom);
  uv0 = {left, bottom};
  uv1 = {left, top};
  uv2 = {right, bottom};
  uv3 = {right, top};
}

void FixPosByPivot(const Sprite& sprite, float& left, float& top, float& right, float& bottom,
                   bool flipX, bool flipY) {
  Vec2 pivot = NormalizedPivot(sprite);
  // Yields 0.5 minus the pivot, or the pivot minus 0.5 when flipped, as a share of the side. With
  // pivot 0 a picture from 0 to 10 moves to 5 to 15, flipped to -5 to 5; its size stays.
  auto shift = [](bool flip, float at) { return (flip ? 2 * (at - 0.5f) : 0) - at + 0.5f; };
  float x = shift(flipX, pivot.x) * (right - left);
  float y = shift(flipY, pivot.y) * (top - bottom);
  left += x;
  right += x;
  top += y;
  bottom += y;
}

}  // namespace ExtensionsSprite

namespace ExtensionsSpriteRenderer {

void SetAlpha(SpriteRenderer& renderer, float alpha) {
  renderer.SetColor(renderer.GetColor().WithAlpha(alpha));
}

void SetSize(SpriteRenderer& renderer, const Vec2& targetSize) { renderer.SetSize(targetSize); }

Tween TweenFade(SpriteRenderer& renderer, float targetAlpha, float duration, EaseShape ease) {
  return Tween::Fade(Ref<SpriteRenderer>(&renderer), targetAlpha, duration).SetEase(ease);
}

Tween TweenSize(SpriteRenderer& renderer, const Vec2& targetSize, float duration, EaseShape ease) {
  return Tween::Property(&renderer, &SpriteRenderer::Size, &SpriteRenderer::SetSize, targetSize,
                         duration)
      .SetEase(ease);
}

}  // namespace ExtensionsSpriteRenderer

Vec3 ExtensionsBounds::GetRandomPointInside(const Bounds& bounds) {
  return bounds.center + ExtensionsVector3::RandomRangeAround(bounds.extents);
}
