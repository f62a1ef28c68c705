/*
 * Adds drag events and a reset position to a scroll view, and moves a texture steadily across an
 * image.
 */
#include "base/ui/widgets/ui_scroll.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(UIScrollRectExtends, "Parlex.Utilities.UI.UIScrollRectExtends", ScrollView)
    .Callable("Restore", &UIScrollRectExtends::Restore);
REGISTER_TYPE(UIRawImageScroller, "Parlex.Utilities.UI.UIRawImageScroller");

// Position 1 is the top of a vertical view; a view that does not scroll vertically gets 0.
void UIScrollRectExtends::Restore() { SetVerticalPosition(IsVertical() ? 1 : 0); }

void UIScrollRectExtends::OnEnable() {
  ScrollView::OnEnable();
  Restore();
}

void UIScrollRectExtends::OnBeginDrag(const PointerEvent& event) {
  // The base class goes first, so listeners find the drag already handled.
  ScrollView::OnBeginDrag(event);
  EventBeginDrag.Raise(event);
}

void UIScrollRectExtends::OnDrag(const PointerEvent& event) {
  ScrollView::OnDrag(event);
  EventDrag.Raise(event);
}

void UIScrollRectExtends::OnEndDrag(const PointerEvent& event) {
  ScrollView::OnEndDrag(event);
  EventEndDrag.Raise(event);
}

void UIRawImageScroller::Describe(Fields& fields) {
  fields("_image", _image);
  fields("_x", _x);
  fields("_y", _y);
}

void UIRawImageScroller::OnUpdate() {
  if (!_image) return;
  Rect shown = _image->TextureRect();
  // Scaled by the frame time, so the speed does not depend on the frame rate.
  shown.x += _x * Clock::Delta();
  shown.y += _y * Clock::Delta();
  _image->SetTextureRect(shown);
}

}  // namespace Parlex
