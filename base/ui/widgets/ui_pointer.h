#pragma once

#include <functional>

#include "base/core/components/mono_base.h"
#include "engine/ui/pointer_event.h"

namespace Parlex::Utilities::UI {

// Every press and release on its element, by any pointer.
class UIPointerClick : public MonoBase, public IPointerDown, public IPointerUp {
 public:
  Event<> EventDown, EventUp;

  void OnPointerDown(const PointerEvent&) override { EventDown.Raise(); }
  void OnPointerUp(const PointerEvent&) override { EventUp.Raise(); }
};

// Drags that begin on its element.
class UIPointerDrag : public Component, public IPointerDrag {
 public:
  Event<const PointerEvent&> EventDragBegin, EventDrag, EventDragEnd;

  void OnBeginDrag(const PointerEvent& event) override { EventDragBegin.Raise(event); }
  void OnDrag(const PointerEvent& event) override { EventDrag.Raise(event); }
  void OnEndDrag(const PointerEvent& event) override { EventDragEnd.Raise(event); }
};

}  // namespace Parlex::Utilities::UI
