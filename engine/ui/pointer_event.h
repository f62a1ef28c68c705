#pragma once

#include "engine/core/maths.h"
#include "engine/core/ref.h"
#include "engine/scene/scene_object.h"

// What one finger or the mouse does on the UI.
struct PointerEvent {
  static constexpr int kMouse = -1;  // its left button; fingers count from 2

  int id = kMouse;
  Vec2 position{0, 0};  // pixels from the bottom left
  Vec2 delta{0, 0};     // movement since the last event of this pointer
  Vec2 pressPosition{0, 0};
  bool isDragging = false;
  Ref<SceneObject> hit;      // the topmost graphic under the pointer
  Ref<SceneObject> pressed;  // the object that took the press
  Ref<SceneObject> dragged;  // the object that takes the drag
};

// A component gets the events of its own graphic and of all graphics below it, unless a nearer
// component takes that kind.
class IPointerEnter {
 public:
  virtual ~IPointerEnter() = default;
  virtual void OnPointerEnter(const PointerEvent& event) = 0;
};
class IPointerExit {
 public:
  virtual ~IPointerExit() = default;
  virtual void OnPointerExit(const PointerEvent& event) = 0;
};
class IPointerDown {
 public:
  virtual ~IPointerDown() = default;
  virtual void OnPointerDown(const PointerEvent& event) = 0;
};
class IPointerUp {  // goes to the element that was pressed, wherever the pointer is by then
 public:
  virtual ~IPointerUp() = default;
  virtual void OnPointerUp(const PointerEvent& event) = 0;
};
class IPointerClick {  // pressed and released on it, without a drag
 public:
  virtual ~IPointerClick() = default;
  virtual void OnPointerClick(const PointerEvent& event) = 0;
};
class IPointerDrag {  // at most one OnDrag a frame, with the whole movement
 public:
  virtual ~IPointerDrag() = default;
  virtual void OnBeginDrag(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent& event) = 0;
  virtual void OnEndDrag(const PointerEvent&) {}
  // Else a drag begins after 10 pixels or 1/16 inch, and what moves less is a click.
  virtual bool DragsAtOnce() const { return false; }
};
class IPointerFilter {  // lets some pointers through to what lies below its graphic
 public:
  virtual ~IPointerFilter() = default;
  virtual bool Takes(const PointerEvent& event) const = 0;
};
class IPointerScroll {  // the mouse wheel; up is above 0
 public:
  virtual ~IPointerScroll() = default;
  virtual void OnScroll(const PointerEvent& event, const Vec2& amount) = 0;
};
