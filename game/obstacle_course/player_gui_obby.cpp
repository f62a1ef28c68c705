/*
 * Gives the player's code access to the controls on the screen and turns moves of the size slider
 * into an event. The knob is scaled along with the slider's value.
 */
#include "game/obstacle_course/player_gui_obby.h"

#include "engine/core/type_registry.h"
#include "game/obstacle_course/obby_config.h"

namespace Obby {

REGISTER_TYPE(Player_GUI_Obby, "Obby.Player_GUI_Obby", Component);
REGISTER_TYPE(Player_GUI_Scale_Obby, "Obby.Player_GUI_Scale_Obby", Component);

void Player_GUI_Obby::Describe(Fields& fields) {
  fields("_objJump", _objJump);
  fields("_objMove", _objMove);
  fields("_objLook", _objLook);
  fields("_objAction", _objAction);
}

const Ref<Joystick>& Player_GUI_Obby::JoystickMove() {
  // Looks the joystick up at the first request and keeps it. If none is found, the next call
  // searches again.
  if (!_joystickMove && _objMove) _joystickMove = _objMove->GetInChildren<Joystick>(true);
  return _joystickMove;
}

void Player_GUI_Scale_Obby::Describe(Fields& fields) {
  fields("_slider", _slider);
  fields("_sliderKnob", _sliderKnob);
  fields("_objTutorialDown", _objTutorialDown);
  fields("_objTutorialUp", _objTutorialUp);
}

void Player_GUI_Scale_Obby::OnCreate() {
  _slider->SetRange(Factory_Character_Obby::ScaleMin(), Factory_Character_Obby::ScaleMax());
  // Nobody should hear of the starting value, so the knob is scaled by hand.
  _slider->SetValueSilently(1);
  ScaleKnob();
  _slider->valueChanged.Add(this, &Player_GUI_Scale_Obby::OnSliderChanged);
}

void Player_GUI_Scale_Obby::SetTutorial(bool isUp, bool isEnabled) {
  if (_objTutorialDown) _objTutorialDown->SetActive(isEnabled && !isUp);
  if (_objTutorialUp) _objTutorialUp->SetActive(isEnabled && isUp);
}

void Player_GUI_Scale_Obby::ScaleKnob() {
  // From half size at the slider's lower end to full size at its upper end.
  _sliderKnob->SetLocalScale(Vec3(0.5f + 0.5f * Clamp01(_slider->NormalizedValue())));
}

void Player_GUI_Scale_Obby::OnSliderChanged(float value) {
  ScaleKnob();
  EventValueChanged.Raise(value);
}

}  // namespace Obby
