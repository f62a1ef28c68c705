/*
 * Passes a click on as an event, provided the button's own flag, its active and enabled state and
 * the canvas groups above all allow it.
 */
#include "engine/ui/button.h"

#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/text/graphic.h"
#include "engine/ui/canvas_group.h"

REGISTER_TYPE(Button, "Button").Callable("SetInteractable", &Button::SetInteractable);

void Button::Describe(Fields& fields) {
  fields("interactable", _interactable);
  fields("targetGraphic", _targetGraphic);
  fields("clicked", clicked);
}

bool Button::CanBeClicked() const {
  return _interactable && IsActiveAndEnabled() && CanvasGroup::IsInteractable(GetTransform());
}

Ref<Graphic> Button::TargetGraphic() const {
  // Looked up at each call; the fallback isn't stored.
  return _targetGraphic ? _targetGraphic : Get<Graphic>();
}

void Button::OnPointerClick(const PointerEvent&) {
  if (CanBeClicked()) clicked.Raise();
}
