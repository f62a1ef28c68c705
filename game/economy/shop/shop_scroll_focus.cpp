/*
 * Brings an entry of a scroll view to the middle of its window, at once or eased over half a
 * second. Both ways use the same guard and the same position computation, and both stop the view's
 * own movement so that leftover momentum doesn't carry the list off again. The eased way is a
 * coroutine that outlives its caller, so it holds its own references and looks at them again after
 * waiting.
 */
#include "game/economy/shop/shop_scroll_focus.h"

#include "engine/core/clock.h"
#include "engine/core/task.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout_group.h"

namespace Game {

// Measures in the content's local space. With content 1000 high, a window of 200 and an entry
// whose middle is 300 below the top, 800 can be scrolled; (300 - 100) / 800 is 0.25, so the
// vertical position is 0.75.
Vec2 Shop_Scroll_Focus::PositionFor(const ScrollView& scroll, const RectTransform& target) {
  RectTransform& content = *scroll.Content();
  // Sizes and places are read below, so pending layout has to be done first.
  Canvas::LayOutAll();
  if (Ref<LayoutGroup> layout = content.Get<LayoutGroup>()) layout->LayOutNow();
  Vec2 window = scroll.Viewport()->Size();
  Rect bounds = content.LocalRect();
  Vec3 middle = content.PointToLocal(target.PointToWorld(Vec3(target.LocalRect().Center(), 0)));
  Vec2 beyond = glm::max(bounds.Size() - window, Vec2(0));

  // Starting from the present position leaves an axis alone that doesn't scroll or whose content
  // fits the window. It also avoids a division by zero.
  Vec2 position = scroll.NormalizedPosition();
  if (scroll.IsHorizontal() && beyond.x > 0)
    position.x = std::clamp((middle.x - bounds.x - window.x / 2) / beyond.x, 0.0f, 1.0f);
  // Vertical positions count from the bottom: 1 is the top of the list.
  if (scroll.IsVertical() && beyond.y > 0)
    position.y = 1 - std::clamp((bounds.Max().y - middle.y - window.y / 2) / beyond.y, 0.0f, 1.0f);
  return position;
}

static bool CanFocus(const Ref<ScrollView>& scroll, const Ref<RectTransform>& target) {
  return scroll && scroll->Content() && target;
}

static void MoveTo(ScrollView& scroll, const Vec2& position) {
  if (scroll.IsHorizontal()) scroll.SetHorizontalPosition(position.x);
  if (scroll.IsVertical()) scroll.SetVerticalPosition(position.y);
}

static Task<> FocusSmoothly(Ref<ScrollView> scroll, Ref<RectTransform> target, CancelToken token) {
  constexpr float kDuration = 0.5f;
  co_await WaitNextFrame(token);
  co_await WaitFrameEnd(token);
  // The list or the entry may have been destroyed during the two waits.
  if (!CanFocus(scroll, target)) co_return;
  Vec2 start = scroll->NormalizedPosition(), end = Shop_Scroll_Focus::PositionFor(*scroll, *target);
  scroll->StopMovement();
  for (float elapsed = 0; elapsed < kDuration;) {
    co_await WaitNextFrame(token);
    if (!scroll) co_return;
    elapsed += Clock::UnscaledDelta();
    float t = std::clamp(elapsed / kDuration, 0.0f, 1.0f);
    // Eases in and out: at a quarter of the time t * t * (3 - 2 * t) is about 0.16, at half of it
    // 0.5.
    MoveTo(*scroll, start + t * t * (3 - 2 * t) * (end - start));
  }
  MoveTo(*scroll, end);
  scroll->StopMovement();
}

void Shop_Scroll_Focus::FocusNextFrame(const Ref<Component>& owner,
                                       const Ref<ScrollView>& scrollRect,
                                       const Ref<RectTransform>& target, const CancelToken& token) {
  if (owner && owner->IsActiveAndEnabled()) FocusSmoothly(scrollRect, target, token);
}

void Shop_Scroll_Focus::Focus(const Ref<ScrollView>& scrollRect, const Ref<RectTransform>& target) {
  if (!CanFocus(scrollRect, target)) return;
  MoveTo(*scrollRect, PositionFor(*scrollRect, *target));
  scrollRect->StopMovement();
}

}  // namespace Game
