/*
 * Lets a click flip a stored setting and shows the matching picture. The base class does the
 * clicking and showing, while the derived buttons say through IsOn and SetOn which setting is
 * meant.
 */
#include "base/core/data/setting_buttons.h"

#include "base/core/data/data_settings.h"
#include "engine/core/type_registry.h"

namespace Parlex::Settings {

REGISTER_TYPE(SettingButton, "Parlex.Settings.SettingButton", UIButtonBase);
REGISTER_TYPE(SettingMusicButton, "Parlex.Settings.SettingMusicButton", SettingButton);
REGISTER_TYPE(SettingSoundButton, "Parlex.Settings.SettingSoundButton", SettingButton);
REGISTER_TYPE(SettingVibrationButton, "Parlex.Settings.SettingVibrationButton", SettingButton);

void SettingButton::Describe(Fields& fields) {
  // Without this call the button reference of the base would not be among the fields.
  UIButtonBase::Describe(fields);
  fields("_goEnable", _goEnable);
  fields("_goDisable", _goDisable);
}

void SettingButton::OnStart() {
  UIButtonBase::OnStart();
  Show();
}

void SettingButton::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  SetOn(!IsOn());
  // The pictures follow clicks on this button, not changes made elsewhere.
  Show();
}

void SettingButton::Show() {
  // Either picture may be missing.
  if (_goEnable) _goEnable->SetActive(IsOn());
  if (_goDisable) _goDisable->SetActive(!IsOn());
}

bool SettingMusicButton::IsOn() const { return DataSettings::MusicVolume().Value() > 0; }
// Switching off forgets the earlier volume: 0.5 becomes 0, and the next click gives 1.
void SettingMusicButton::SetOn(bool isOn) { DataSettings::MusicVolume().SetValue(isOn ? 1 : 0); }

bool SettingSoundButton::IsOn() const { return DataSettings::SoundVolume().Value() > 0; }
void SettingSoundButton::SetOn(bool isOn) { DataSettings::SoundVolume().SetValue(isOn ? 1 : 0); }

bool SettingVibrationButton::IsOn() const { return DataSettings::Vibration().Value(); }
void SettingVibrationButton::SetOn(bool isOn) { DataSettings::Vibration().SetValue(isOn); }

}  // namespace Parlex::Settings
