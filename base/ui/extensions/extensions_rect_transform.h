#pragma once

#include <vector>

#include "engine/render/camera.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/scroll_view.h"

namespace ExtensionsRectTransform {

// The anchors stay as they are.
void SetWidth(RectTransform& rect, float width);
void SetHeight(RectTransform& rect, float height);

void SetAnchoredPositionX(RectTransform& rect, float x);
void SetAnchoredPositionY(RectTransform& rect, float y);
void TranslateX(RectTransform& rect, float x);
void TranslateY(RectTransform& rect, float y);
void TranslateXY(RectTransform& rect, float x, float y);

void StretchByParent(RectTransform& rect);  // fills its parent
void ResetLayout(RectTransform& rect);      // 100 x 100 in the parent's middle
void SetAnchorAndPivot(RectTransform& rect, const Vec2& anchor);

float GetPixelPerUnit(const RectTransform& rect);
float GetUnitPerPixel(const RectTransform& rect);
Vec2 ToScreen(const RectTransform& rect);
Vec3 GetWorldBottomLeft(const RectTransform& rect);
Vec3 GetWorldTopRight(const RectTransform& rect);

// Covers a rectangle of the screen: bottom left, top left, top right, bottom right. Its anchors and
// its pivot must be in the middle. Anything but four corners, or a parent that is no rectangle,
// changes nothing.
void SetWorldCorners(RectTransform& rect, const std::vector<Vec2>& screenCorners);
// Covers a box of the world as a camera sees it; none means the main camera.
void FitToWorldBounds(RectTransform& rect, const Bounds& bounds, Ref<Camera> camera = nullptr);

}  // namespace ExtensionsRectTransform

namespace ExtensionsScrollRect {

void ScrollTo(ScrollView& scroll, const RectTransform& target, bool isVertical);  // at once
// Scrolls a target to the middle of the window, as far as the content allows.
void ScrollToCenter(const Ref<ScrollView>& scroll, const Ref<RectTransform>& target,
                    float duration);

}  // namespace ExtensionsScrollRect
