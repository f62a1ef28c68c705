/*
 * Keeps a number within a range and shows it by moving the anchors of a fill and a handle. A press
 * or drag goes through Follow, which turns the pointer's place on the track into a share of its
 * length, and on to SetValue. The setters pass the number through Allowed before Place moves the
 * parts.
 */
#include "engine/ui/slider.h"

#include <algorithm>
#include <cmath>

#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"

REGISTER_TYPE(Slider, "Slider").Callable("SetValue", &Slider::SetValue);

void Slider::Describe(Fields& fields) {
  fields("minValue", _minValue);
  fields("maxValue", _maxValue);
  fields("value", _value);
  fields("whole", _whole);
  fields("interactable", _interactable);
  fields("vertical", _vertical);
  fields("fill", _fill);
  fields("handle", _handle);
  fields("valueChanged", valueChanged);
}

void Slider::OnEnable() {
  _value = Allowed(_value);
  Place();
}

float Slider::Allowed(float value) const {
  // NaN would slip through the clamp, so the stored value stays.
  if (std::isnan(value)) return _value;
  // The ends may be given in reverse, but std::clamp needs them in order.
  value = std::clamp(value, std::min(_minValue, _maxValue), std::max(_minValue, _maxValue));
  return _whole ? RoundToEven(value) : value;
}

void Slider::SetRange(float min, float max) {
  _minValue = min;
  _maxValue = max;
  SetValue(_value);
}

void Slider::SetWhole(bool whole) {
  _whole = whole;
  SetValue(_value);
}

void Slider::SetValueSilently(float value) {
  _value = Allowed(value);
  Place();
}

void Slider::SetValue(float value) {
  float before = _value;
  SetValueSilently(value);
  // Compared after rounding: on a whole slider at 2, setting 2.4 raises nothing.
  if (_value != before) valueChanged.Raise(_value);
}

float Slider::NormalizedValue() const {
  // Equal ends would divide by zero. A reversed range works: from 10 to 0, the value 7.5 gives
  // 0.25.
  return _maxValue == _minValue ? 0 : Clamp01((_value - _minValue) / (_maxValue - _minValue));
}
void Slider::SetNormalizedValue(float value) {
  SetValue(LerpUnclamped(_minValue, _maxValue, Clamp01(value)));
}

void Slider::SetParts(const Ref<RectTransform>& fill, const Ref<RectTransform>& handle) {
  _fill = fill;
  _handle = handle;
  Place();
}

void Slider::Place() {
  int axis = _vertical ? 1 : 0;
  float value = NormalizedValue();
  if (_fill) {
    Vec2 max = _fill->AnchorMax();
    max[axis] = value;
    _fill->SetAnchorMax(max);
  }
  if (_handle) {
    Vec2 min = _handle->AnchorMin(), max = _handle->AnchorMax();
    min[axis] = max[axis] = value;
    _handle->SetAnchors(min, max);
  }
}

void Slider::Follow(const PointerEvent& event) {
  if (!_interactable || !CanvasGroup::IsInteractable(GetTransform())) return;
  // The handle moves within its parent's rectangle.
  auto* track = _handle ? dynamic_cast<RectTransform*>(_handle->Parent()) : GetRect();
  if (!track) return;
  std::optional<Vec2> point = PointerToLocalPoint(*track, event.position);
  if (!point) return;
  Rect rect = track->LocalRect();
  int axis = _vertical ? 1 : 0;
  float length = rect.Size()[axis];
  // On a track from -100 to 100, a press at 50 gives 150 / 200 = 0.75. Presses beyond the ends are
  // clamped by SetNormalizedValue.
  if (length > 0) SetNormalizedValue(((*point)[axis] - rect.Min()[axis]) / length);
}

void Slider::OnPointerDown(const PointerEvent& event) { Follow(event); }
void Slider::OnDrag(const PointerEvent& event) { Follow(event); }
