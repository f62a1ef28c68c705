#pragma once

#include "engine/core/authored_event.h"
#include "engine/ui/pointer_event.h"

class Graphic;

// Raises an event when it is clicked. While it isn't interactable, it still takes hits.
class Button : public Component, public IPointerClick {
 public:
  AuthoredEvent<> clicked;

  // Only its own flag; a canvas group above can switch it off, too.
  bool IsInteractable() const { return _interactable; }
  void SetInteractable(bool interactable) { _interactable = interactable; }
  bool CanBeClicked() const;  // with the groups above

  Ref<Graphic> TargetGraphic() const;  // the one on its object when none is set
  void SetTargetGraphic(const Ref<Graphic>& graphic) { _targetGraphic = graphic; }

  void Describe(Fields& fields) override;
  void OnPointerClick(const PointerEvent& event) override;

 private:
  bool _interactable = true;
  Ref<Graphic> _targetGraphic;
};
