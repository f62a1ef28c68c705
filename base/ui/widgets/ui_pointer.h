#pragma once

#include "base/core/components/mono_base.h"
#include "engine/ui/pointer_event.h"

namespace Parlex {

// Raises events when a finger or the mouse goes down and up on its graphic.
//   _jumpButton->EventDown.Add(this, &PlayerControl::OnJump);
class UIPointerClick : public MonoBase, public IPointerDown, public IPointerUp {
 public:
  Event<> EventDown, EventUp;

  void OnPointerDown(const PointerEvent&) override { EventDown.Raise(); }
  void OnPointerUp(const PointerEvent&) override { EventUp.Raise(); }
};

// Raises events for drags that begin on its graphic.
class UIPointerDrag : public Component, public IPointerDrag {
 public:
  Event<const PointerEvent&> EventDragBegin, EventDrag, EventDragEnd;

  void OnBeginDrag(const PointerEvent& event) override { EventDragBegin.Raise(event); }
  void OnDrag(const PointerEvent& event) override { EventDrag.Raise(event); }
  void OnEndDrag(const PointerEvent& event) override { EventDragEnd.Raise(event); }
};

// Raises events for everything that a pointer does on its graphic. All detectors together follow
// one pointer at a time and ignore the other fingers meanwhile.
class UITouchDetector final : public Component,
                              public IPointerClick,
                              public IPointerDown,
                              public IPointerUp,
                              public IPointerEnter,
                              public IPointerExit,
                              public IPointerDrag {
 public:
  Event<const PointerEvent&> eventPointerClick, eventPointerDown, eventPointerUp;
  Event<const PointerEvent&> eventPointerEnter, eventPointerExit;
  Event<const PointerEvent&> eventBeginDrag, eventDrag, eventEndDrag;

  void OnPointerClick(const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override { eventPointerEnter.Raise(event); }
  void OnPointerExit(const PointerEvent& event) override { eventPointerExit.Raise(event); }
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

 private:
  bool _isDragging = false;
  std::optional<int> _draggingPointer;  // until the end of its drag
};

}  // namespace Parlex
