#pragma once

#include "base/core/components/ui_button_base.h"

namespace Parlex::Debug {

// Buttons of a panel for developers. They act only in a developer's game.
class DebugButton : public UIButtonBase {
 protected:
  void Button_OnClick() final;
  virtual void OnDeveloperClick() {}
};

// Deletes all save blocks and ends the game.
class DebugButtonClearData : public DebugButton {
 protected:
  void OnDeveloperClick() override;
};

// Green while its switch is on, else red.
class DebugToggle : public DebugButton {
 public:
  virtual bool IsOn() const { return _isOn; }
  virtual void SetOn(bool isOn) { _isOn = isOn; }

  void OnCreate() override;

 protected:
  void OnDeveloperClick() override;

 private:
  void UpdateColor();

  bool _isOn = false;
};

class DebugToggleUIHidden : public DebugToggle {
 public:
  bool IsOn() const override;
  void SetOn(bool isOn) override;
};
class DebugToggleAdsRewardSkip : public DebugToggle {
 public:
  bool IsOn() const override;
  void SetOn(bool isOn) override;
};
class DebugToggleAdsInterSkip : public DebugToggle {
 public:
  bool IsOn() const override;
  void SetOn(bool isOn) override;
};
class DebugToggleAdsBannerSkip : public DebugToggle {
 public:
  bool IsOn() const override;
  void SetOn(bool isOn) override;
};

}  // namespace Parlex::Debug
