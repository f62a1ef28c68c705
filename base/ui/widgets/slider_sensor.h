#pragma once

#include "engine/tween/tween_handle.h"
#include "engine/ui/slider.h"

namespace Parlex {

// Moves a slider by itself, and reports silent changes too. It stops when the player takes hold.
class USliderSensor : public Component {
 public:
  enum class UpdateMode { Silent, Notify };  // whether the slider raises its own event

  Event<float> OnValueSilentChanged;

  Ref<::Slider> Slider();
  float Value() { return Slider()->Value(); }
  void SetValue(float value, UpdateMode mode);

  void PlayTo(float target, float duration, UpdateMode mode);
  void CancelAuto();
  bool IsAuto() const { return _isAuto; }
  void SetIsAuto(bool isAuto) { _isAuto = isAuto; }

  void Describe(Fields& fields) override { fields("_slider", _slider); }
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void OnSliderChanged(float value);
  void Write(float value, UpdateMode mode);

  Ref<::Slider> _slider;  // none: the first one on the object or below
  TweenHandle _tween;
  bool _isAuto = false;
  bool _isWriting = false;  // the change is the sensor's own
};

}  // namespace Parlex
