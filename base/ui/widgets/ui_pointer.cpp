/*
 * Passes pointer events on to listeners. The touch detectors share one active pointer id: the
 * first press takes it, and the release of that same pointer frees it for any detector. Drags are
 * passed on only for that pointer.
 */
#include "base/ui/widgets/ui_pointer.h"

#include <climits>

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(UIPointerClick, "Parlex.Utilities.UI.UIPointerClick", MonoBase);
REGISTER_TYPE(UIPointerDrag, "Parlex.Utilities.UI.UIPointerDrag");
REGISTER_TYPE(UITouchDetector, "Parlex.Utilities.UI.UITouchDetector");

static constexpr int kNoPointer = INT_MIN;
static RunStatic<int> s_activePointerId{[] { return kNoPointer; }};

void UITouchDetector::OnPointerClick(const PointerEvent& event) {
  // Clicks are not compared with the active pointer, so another finger's click still gets through
  // unless this detector is being dragged.
  if (!_isDragging) eventPointerClick.Raise(event);
}

void UITouchDetector::OnPointerDown(const PointerEvent& event) {
  if (*s_activePointerId != kNoPointer) return;
  *s_activePointerId = event.id;
  _isDragging = false;
  eventPointerDown.Raise(event);
}

void UITouchDetector::OnPointerUp(const PointerEvent& event) {
  if (event.id != *s_activePointerId) return;
  _isDragging = false;
  *s_activePointerId = kNoPointer;
  eventPointerUp.Raise(event);
}

void UITouchDetector::OnBeginDrag(const PointerEvent& event) {
  if (event.id != *s_activePointerId) return;
  _isDragging = true;
  // Kept apart from the shared id, which OnPointerUp has already cleared when the end of the drag
  // arrives.
  _draggingPointer = event.id;
  eventBeginDrag.Raise(event);
}

void UITouchDetector::OnDrag(const PointerEvent& event) {
  if (event.id == *s_activePointerId) eventDrag.Raise(event);
}

// Arrives after the release, when the detectors no longer follow a pointer.
void UITouchDetector::OnEndDrag(const PointerEvent& event) {
  if (std::exchange(_draggingPointer, std::nullopt) != event.id) return;
  _isDragging = false;
  eventEndDrag.Raise(event);
}

}  // namespace Parlex
