/*
 * Plays a slider to a value over time and gives way when something else changes it. All writes end
 * in Write, which either sets the slider silently and raises the sensor's own event, or marks the
 * change as its own, so that OnSliderChanged can tell it from the player's.
 */
#include "base/ui/widgets/slider_sensor.h"

#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"

namespace Parlex {

REGISTER_TYPE(USliderSensor, "Parlex.Utilities.UI.USliderSensor");

Ref<::Slider> USliderSensor::Slider() {
  if (!_slider) _slider = GetInChildren<::Slider>(true);
  return _slider;
}

void USliderSensor::OnCreate() {
  if (Ref<::Slider> slider = Slider())
    slider->valueChanged.Add(this, &USliderSensor::OnSliderChanged);
}

void USliderSensor::OnDestroy() { _tween.Stop(); }

void USliderSensor::OnSliderChanged(float) {
  if (!_isWriting) CancelAuto();
}

void USliderSensor::CancelAuto() {
  if (std::exchange(_isAuto, false)) _tween.Stop();
}

void USliderSensor::PlayTo(float target, float duration, UpdateMode mode) {
  CancelAuto();
  _isAuto = true;
  _tween = TweenHandle::Value(this, Value(), target, duration, [this, mode](float value) {
             Write(value, mode);
           }).OnComplete([this] { _isAuto = false; });
}

void USliderSensor::SetValue(float value, UpdateMode mode) {
  CancelAuto();
  Write(value, mode);
}

void USliderSensor::Write(float value, UpdateMode mode) {
  if (mode == UpdateMode::Silent) {
    Slider()->SetValueSilently(value);
    OnValueSilentChanged.Raise(value);
    return;
  }
  // The slider reports the change during SetValue. Without the flag the first notifying step of
  // PlayTo would cancel its own tween.
  _isWriting = true;
  Slider()->SetValue(value);
  _isWriting = false;
}

}  // namespace Parlex
