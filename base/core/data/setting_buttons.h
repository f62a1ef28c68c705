#pragma once

#include "base/core/components/ui_button_base.h"

namespace Parlex::Settings {

// Turns a setting on and off and shows one of two pictures for it.
class SettingButton : public UIButtonBase {
 public:
  virtual bool IsOn() const { return _isOn; }
  virtual void SetOn(bool isOn) { _isOn = isOn; }

  void Describe(Fields& fields) override;
  void OnStart() override;

 protected:
  void Button_OnClick() override;

 private:
  void Show();

  Ref<SceneObject> _goEnable;
  Ref<SceneObject> _goDisable;
  bool _isOn = false;
};

// A volume of any size counts as on.
class SettingMusicButton : public SettingButton {
 public:
  bool IsOn() const override;
  void SetOn(bool isOn) override;
};
class SettingSoundButton : public SettingButton {
 public:
  bool IsOn() const override;
  void SetOn(bool isOn) override;
};
class SettingVibrationButton : public SettingButton {
 public:
  bool IsOn() const override;
  void SetOn(bool isOn) override;
};

}  // namespace Parlex::Settings
