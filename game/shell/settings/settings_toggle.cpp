/*
 * Switches one setting, chosen by _type, with each press. The state lives in DataSettings and is
 * read anew each time, but the toggle does not listen for changes, so whoever calls SetOn from
 * elsewhere also has to call UpdateUI.
 */
#include "game/shell/settings/settings_toggle.h"

#include "base/core/data/data_settings.h"
#include "engine/core/type_registry.h"

namespace Game::Tumbet::On {

using Parlex::Settings::DataSettings;

REGISTER_TYPE(SettingsToggle, "Game.Tumbet.On.SettingsToggle", Parlex::UIButtonBase);

void SettingsToggle::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_objOn", _objOn);
  fields("_objOff", _objOff);
  fields("_type", _type);
}

void SettingsToggle::OnCreate() {
  UIButtonBase::OnCreate();
  UpdateUI();
}

bool SettingsToggle::IsOn() const {
  switch (_type) {
    case Type::Music: return DataSettings::MusicVolume().Value() > 0;
    case Type::Sound: return DataSettings::SoundVolume().Value() > 0;
    case Type::Vibration: return DataSettings::Vibration().Value();
  }
  // Reached only if _type holds a number outside the enum.
  return false;
}

// Volumes become 0 or 1, so 0.4 turned off and on again comes back as 1.
void SettingsToggle::SetOn(bool isOn) {
  switch (_type) {
    case Type::Music: return DataSettings::MusicVolume().SetValue(isOn ? 1 : 0);
    case Type::Sound: return DataSettings::SoundVolume().SetValue(isOn ? 1 : 0);
    case Type::Vibration: return DataSettings::Vibration().SetValue(isOn);
  }
}

void SettingsToggle::UpdateUI() {
  if (_objOn) _objOn->SetActive(IsOn());
  if (_objOff) _objOff->SetActive(!IsOn());
}

void SettingsToggle::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  SetOn(!IsOn());
  UpdateUI();
}

}  // namespace Game::Tumbet::On
