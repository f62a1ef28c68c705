#pragma once

#include "engine/render/sprite.h"
#include "engine/tween/tween.h"

// Scales a renderer's object until its box in the world has the given size. A box without any size
// changes nothing, nor does a side without thickness.
namespace ExtensionsRenderer {

void SetSize(Renderer& renderer, const Vec3& targetSize);
void SetSize(Renderer& renderer, float x, float y, float z);
void SetSizeXZ(Renderer& renderer, float x, float z);
void SetSizeWithParentPivot(Renderer& renderer, const Vec3& targetSize);  // scales the parent
void SetSizeKeepCenter(Renderer& renderer, const Vec3& targetSize);
void FitInsideBox(Renderer& renderer, const Vec3& maxBoxSize);  // keeps its proportions
void ResetSize(Renderer& renderer);
Vec3 GetWorldSize(const Renderer& renderer);
Vec3 GetWorldCenter(const Renderer& renderer);

}  // namespace ExtensionsRenderer

// Widths and heights are in metres at scale 1.
namespace ExtensionsSprite {

float GetWidth(const Sprite& sprite);
float GetHeight(const Sprite& sprite);
float GetAspectRatio(const Sprite& sprite);
// Returns the scale that gives a sprite the desired size; with preserveAspect the sprite covers
// that size.
Vec3 GetScale(const Sprite& sprite, const Vec2& desireSize, bool preserveAspect = false);
Vec3 GetScale(const Sprite& sprite, float desireWidth, float desireHeight,
              bool preserveAspect = false);
float GetFixedHeight(const Sprite& sprite, float width);
float GetFixedWidth(const Sprite& sprite, float height);
Vec2 GetWorldSize(const Sprite& sprite, const Transform& transform);
Vec2 GetPivotInPixels(const Sprite& sprite);
Vec2 NormalizedPivot(const Sprite& sprite);

// The sprite's place on its texture, 0 to 1. No sprite leaves the values as they are.
void GetUVs(const Shared<Sprite>& sprite, Vec2& uv0, Vec2& uvSize);
void GetUVs(const Sprite& sprite, float& left, float& top, float& right, float& bottom,
            bool flipX = false, bool flipY = false);
// The corners in this order: bottom left, top left, bottom right, top right.
void GetUVs(const Sprite& sprite, Vec2& uv0, Vec2& uv1, Vec2& uv2, Vec2& uv3);

// Moves the edges of a picture so that its pivot lies where its middle was.
void FixPosByPivot(const Sprite& sprite, float& left, float& top, float& right, float& bottom,
                   bool flipX = false, bool flipY = false);

}  // namespace ExtensionsSprite

namespace ExtensionsSpriteRenderer {

void SetAlpha(SpriteRenderer& renderer, float alpha);
void SetSize(SpriteRenderer& renderer, const Vec2& targetSize);
Tween TweenFade(SpriteRenderer& renderer, float targetAlpha, float duration, EaseShape ease);
Tween TweenSize(SpriteRenderer& renderer, const Vec2& targetSize, float duration, EaseShape ease);

}  // namespace ExtensionsSpriteRenderer

namespace ExtensionsBounds {
Vec3 GetRandomPointInside(const Bounds& bounds);
}

namespace ExtensionsColor {
inline float Magnitude(const Color& color) { return color.r + color.g + color.b + color.a; }
}  // namespace ExtensionsColor
