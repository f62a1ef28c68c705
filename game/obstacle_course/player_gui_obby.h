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
  const Ref<SceneObject>& ObjAction() const { return _objAction; }  // may be missing
  const Ref<Joystick>& JoystickMove();

  void Describe(Fields& fields) override;

 private:
  Ref<SceneObject> _objJump, _objMove, _objLook, _objAction;
  Ref<Joystick> _joystickMove;
};

// Lets the player choose its size. The knob grows with it.
class Player_GUI_Scale_Obby : public Component {
 public:
  Event<float> EventValueChanged;

  void SetValue(float value) { _slider->SetValue(value); }
  void SetEnabled(bool enabled) { _slider->Owner().SetActive(enabled); }  // shows or hides it
  void SetTutorial(bool isUp, bool isEnabled);  // shows at most one of the two hints

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnSliderChanged(float value);
  void ScaleKnob();

  Ref<Slider> _slider;
  Ref<Transform> _sliderKnob;
  Ref<SceneObject> _objTutorialDown, _objTutorialUp;
};

}  // namespace Obby
