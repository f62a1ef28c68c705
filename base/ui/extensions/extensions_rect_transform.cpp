/*
 * Places and sizes UI rects, fits them to screen corners or to a box in the world, and scrolls a
 * view to one of its elements. FitToWorldBounds projects the box to the screen and passes the
 * corners to SetWorldCorners, which converts them to the parent's space. The scroll functions turn
 * a place in the content into a normalized position, where 0 is the left or lower end and 1 the
 * other.
 */
#include "base/ui/extensions/extensions_rect_transform.h"

#include <limits>

#include "engine/tween/tween_handle.h"
#include "engine/ui/canvas.h"

namespace ExtensionsRectTransform {

void SetWidth(RectTransform& rect, float width) { rect.SetWidth(width); }
void SetHeight(RectTransform& rect, float height) { rect.SetHeight(height); }

void SetAnchoredPositionX(RectTransform& rect, float x) {
  rect.SetAnchoredPosition({x, rect.AnchoredPosition().y});
}
void SetAnchoredPositionY(RectTransform& rect, float y) {
  rect.SetAnchoredPosition({rect.AnchoredPosition().x, y});
}
void TranslateX(RectTransform& rect, float x) { TranslateXY(rect, x, 0); }
void TranslateY(RectTransform& rect, float y) { TranslateXY(rect, 0, y); }
void TranslateXY(RectTransform& rect, float x, float y) {
  rect.SetAnchoredPosition(rect.AnchoredPosition() + Vec2(x, y));
}

void StretchByParent(RectTransform& rect) {
  // The anchors go to the parent's corners first, since offsets are measured from them. Offsets of
  // zero then make the rect cover the parent exactly.
  rect.SetAnchors({0, 0}, {1, 1});
  rect.SetAnchoredPosition3D({0, 0, 0});
  rect.SetOffsetMin({0, 0});
  rect.SetOffsetMax({0, 0});
}

void ResetLayout(RectTransform& rect) {
  SetAnchorAndPivot(rect, Vec2(0.5f));
  rect.SetAnchoredPosition({0, 0});
  // With both anchors at one point the size delta is the size itself, so the rect becomes 100 by
  // 100.
  rect.SetSizeDelta({100, 100});
}

void SetAnchorAndPivot(RectTransform& rect, const Vec2& anchor) {
  rect.SetAnchors(anchor, anchor);
  rect.SetPivot(anchor);
}

float GetPixelPerUnit(const RectTransform& rect) { return 1 / GetUnitPerPixel(rect); }
float GetUnitPerPixel(const RectTransform& rect) {
  // A rect 200 wide that spans 2 units in the world gives 0.01, and GetPixelPerUnit then gives
  // 100. The rect needs a width other than zero, and only x is compared, so it must not be
  // rotated.
  return (GetWorldTopRight(rect).x - GetWorldBottomLeft(rect).x) / rect.Size().x;
}

Vec2 ToScreen(const RectTransform& rect) { return Vec2(rect.Position()); }
Vec3 GetWorldBottomLeft(const RectTransform& rect) { return rect.WorldCorners()[0]; }
Vec3 GetWorldTopRight(const RectTransform& rect) { return rect.WorldCorners()[2]; }

// Expects the corners in the order lower left, upper left, upper right, lower right. With another
// number of corners, or without a RectTransform as parent, the rect stays as it is.
void SetWorldCorners(RectTransform& rect, const std::vector<Vec2>& screenCorners) {
  auto* parent = dynamic_cast<RectTransform*>(rect.Parent());
  if (screenCorners.size() != 4 || !parent) return;
  Vec2 corners[4];
  // All four points are converted before anything is set, so a failure can't leave the rect half
  // changed.
  for (size_t i = 0; i < 4; ++i) {
    std::optional<Vec2> local = ScreenToLocalPoint(*parent, screenCorners[i]);
    if (!local) return;
    corners[i] = *local;
  }
  // Corners 0 and 2 are opposite, so their mean is the centre: (0, 0) and (4, 2) give (2, 1).
  rect.SetAnchoredPosition((corners[0] + corners[2]) * 0.5f);
  rect.SetSize({std::abs(corners[3].x - corners[0].x), std::abs(corners[1].y - corners[0].y)});
}

void FitToWorldBounds(RectTransform& rect, const Bounds& bounds, Ref<Camera> camera) {
  if (!camera) camera = Camera::Main();
  if (!camera) return;
  // The limits start reversed, so the first visible corner replaces both. If no corner is visible,
  // min stays above max and the check at the end leaves the rect alone.
  Vec2 min(std::numeric_limits<float>::max()), max(std::numeric_limits<float>::lowest());
  for (int corner = 0; corner < 8; ++corner) {
    // Each bit of the number picks the side on one axis: 5 is binary 101 and gives (1, -1, 1).
    Vec3 side{corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1};
    Vec3 seen = camera->WorldToScreen(bounds.center + bounds.extents * side);
    if (seen.z < 0) continue;  // behind the camera there is no place on the screen
    min = glm::min(min, Vec2(seen));
    max = glm::max(max, Vec2(seen));
  }
  if (min.x <= max.x) SetWorldCorners(rect, {min, {min.x, max.y}, max, {max.x, min.y}});
}

}  // namespace ExtensionsRectTransform

namespace ExtensionsScrollRect {

// The formula comes down to 0.5 + at / size: in content 400 high, a target at y = 100 gives 0.75.
// The result isn't clamped, and the other axis is set to 0.
void ScrollTo(ScrollView& scroll, const RectTransform& target, bool isVertical) {
  const Vec2& size = scroll.Content()->Size();
  Vec3 at = target.LocalPosition();
  if (isVertical)
    scroll.SetNormalizedPosition({0, 1 - (size.y * 0.5f - at.y) / size.y});
  else
    scroll.SetNormalizedPosition({1 - (size.x * 0.5f - at.x) / size.x, 0});
}

void ScrollToCenter(const Ref<ScrollView>& scroll, const Ref<RectTransform>& target,
                    float duration) {
  if (!scroll || !scroll->Content() || !target) return;
  // Sizes and positions are read below, so pending layout changes have to be applied first.
  Canvas::LayOutAll();
  const RectTransform& content = *scroll->Content();
  Rect room = content.LocalRect();
  Vec2 window = scroll->Viewport()->Size();
  Vec3 center = RelativeBounds(content, *target).center;

  // Where the window's lower edge goes, as a share of its way.
  auto share = [](float edge, float low, float high) {
    // Clamping lets targets near an end stop at that end. high must be above low, which the size
    // checks before both calls ensure.
    return Clamp01((glm::clamp(edge, low, high) - low) / (high - low));
  };
  ScrollView* view = scroll.Get();
  const TweenGroup tweens = TweenGroup::Make(view);
  auto move = [&](float from, float to, void (ScrollView::*set)(float)) {
    tweens.Group(TweenHandle::Value(view, from, to, duration,
                                    [view, set](float at) { (view->*set)(at); },
                                    {.ease = Ease::OutCubic}));
  };
  const Vec2 from = scroll->NormalizedPosition();
  // Content that fits the window, give or take half a unit, has no way to scroll, and the division
  // in share would be by zero or nearly so.
  if (scroll->IsHorizontal() && room.width > window.x + 0.5f)
    move(from.x, share(center.x - window.x / 2, room.x, room.x + room.width - window.x),
         &ScrollView::SetHorizontalPosition);
  if (scroll->IsVertical() && room.height > window.y + 0.5f) {
    float top = room.y + room.height;
    // Measures with the window's upper edge, whose way is as long as the lower edge's. With
    // content from -400 to 0, a window of 100 and a centre at -150, the edge is -100 between -300
    // and 0, so the share is 0.67.
    move(from.y, share(center.y + window.y / 2, top - (room.height - window.y), top),
         &ScrollView::SetVerticalPosition);
  }
}

}  // namespace ExtensionsScrollRect
