#pragma once

#include "engine/core/cancel_token.h"
#include "engine/ui/scroll_view.h"

namespace Game {

// Scrolls a list to bring one of its entries as close to the middle of the window as possible.
class Shop_Scroll_Focus {
 public:
  // Scrolls smoothly, once the list has laid itself out.
  static void FocusNextFrame(const Ref<Component>& owner, const Ref<ScrollView>& scrollRect,
                             const Ref<RectTransform>& target, const CancelToken& token);
  static void Focus(const Ref<ScrollView>& scrollRect, const Ref<RectTransform>& target);
  // The scroll position, 0 to 1 an axis, that brings the target to the middle. Lays the list out.
  static Vec2 PositionFor(const ScrollView& scroll, const RectTransform& target);
};

}  // namespace Game
