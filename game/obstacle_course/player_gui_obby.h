#pragma once

#include "engine/scene/component.h"
#include "engine/ui/joystick.h"
#include "engine/ui/slider.h"

namespace Obby {

// The controls on the screen.
class Player_GUI_Obby : public Component {
 public:
  const Ref<SceneObject>& ObjJump() const { return _objJump; }
  const Ref<SceneObject>& ObjMove() const { return _objMove; }
  const Ref<SceneObject>& ObjLook() const { return _objLook; }
  const Ref<Joystick>& JoystickMove();

  void Describe(Fields& fields) override;

 private:
  Ref<SceneObject> _objJump, _objMove, _objLook;
  Ref<Joystick> _joystickMove;
};

// Lets the player choose its size. The knob grows with it.
class Player_GUI_Scale_Obby : public Component {
 public:
  Event<float> EventValueChanged;

  void SetValue(float value) { _slider->SetValue(value); }

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnSliderChanged(float value);
  void ScaleKnob();

  Ref<Slider> _slider;
  Ref<Transform> _sliderKnob;
};

}  // namespace Obby
