#pragma once

#include "engine/core/authored_event.h"
#include "engine/ui/pointer_event.h"

// A value that the player drags between two ends. Raises its event only if that changes.
class Slider : public Component, public IPointerDown, public IPointerDrag {
 public:
  AuthoredEvent<float> valueChanged;

  void SetRange(float min, float max);
  void SetWhole(bool whole);  // whole numbers only

  float Value() const { return _value; }
  void SetValue(float value);
  void SetValueSilently(float value);
  float NormalizedValue() const;  // 0 to 1
  void SetNormalizedValue(float value);

  bool IsInteractable() const { return _interactable; }
  void SetInteractable(bool interactable) { _interactable = interactable; }

  // Both are moved by their anchors: the fill's end and the handle stand at the value.
  void SetParts(const Ref<RectTransform>& fill, const Ref<RectTransform>& handle);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  bool DragsAtOnce() const override { return true; }

 private:
  float Allowed(float value) const;
  void Place();
  void Follow(const PointerEvent& event);

  float _minValue = 0, _maxValue = 1, _value = 0;
  bool _whole = false;
  bool _interactable = true;
  bool _vertical = false;  // from the bottom up
  Ref<RectTransform> _fill, _handle;
};
