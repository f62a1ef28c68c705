#pragma once

#include "base/core/components/ui_button_base.h"

namespace Game::Tumbet::On {

// Turns music, sound or vibration on and off. A volume of any size counts as on.
class SettingsToggle : public Parlex::UIButtonBase {
 public:
  enum class Type { Music = 0, Sound = 1, Vibration = 2 };

  bool IsOn() const;
  void SetOn(bool isOn);
  void UpdateUI();

  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void Button_OnClick() override;

 private:
  Ref<SceneObject> _objOn;   // shown while it is on
  Ref<SceneObject> _objOff;  // shown while it is off
  Type _type = Type::Music;
};
ENUM_NAMES_IN_CLASS(SettingsToggle::Type, Music, Sound, Vibration)

}  // namespace Game::Tumbet::On
