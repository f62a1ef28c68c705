#pragma once

#include <vector>

#include "engine/ui/pointer_event.h"

class Graphic;

// Passes pointer events to the UI. A scene without an event system has none.
class EventSystem : public Component {
 public:
  static Ref<EventSystem> Current();  // the first enabled one, or none

  // Everything that takes hits at this point, the topmost first.
  static std::vector<Ref<Graphic>> HitsAt(const Vec2& screenPoint);
  // Whether the pointer is on the UI. Without a number: the mouse.
  static bool IsPointerOver(int pointer = PointerEvent::kMouse);

  static float DragThreshold();  // in pixels

  // Ends what this pointer is doing: the pressed element gets its up and no click.
  static void Cancel(int pointer);

  void OnEnable() override;
  void OnDisable() override;
};
