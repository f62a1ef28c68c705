#pragma once

#include "base/core/debug/debug_buttons.h"
#include "engine/ui/input_field.h"

namespace Game {

// Buttons of the developers' popup, beside those that every game has.
using Parlex::Debug::DebugButton;
using Parlex::Debug::DebugToggle;

// ---- Gifts

class DebugButtonJackpotFreeSpins : public DebugButton {
 public:
  void Describe(Fields& fields) override { fields("_amount", _amount); }

 protected:
  void OnDeveloperClick() override;

 private:
  int _amount = 999;
};

class DebugButtonZTLLevel : public DebugButton {
  void OnDeveloperClick() override;
};
class DebugCurrencyGem : public DebugButton {
  void OnDeveloperClick() override;
};
class DebugCurrenyCup : public DebugButton {  // gives money, too
  void OnDeveloperClick() override;
};
class DebugUnlockAllKey : public DebugButton {
  void OnDeveloperClick() override;
};
class DebugUnlockAllTrail : public DebugButton {
  void OnDeveloperClick() override;
};

// Turning these off locks nothing again.
class DebugUnlockAllSkin : public DebugToggle {
 public:
  bool IsOn() const override;
  void SetOn(bool isOn) override;
};
class DebugUnlockAllWeapon : public DebugToggle {
 public:
  bool IsOn() const override;
  void SetOn(bool isOn) override;
};

// ---- From checkpoint to checkpoint

class DebugCheckpointNext : public DebugButton {
  void OnDeveloperClick() override;
};
class DebugCheckpointPrev : public DebugButton {
  void OnDeveloperClick() override;
};

// Goes to the checkpoint whose number is typed in, counted from 1.
class DebugCheckpointGoTo : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void GoTo();

  Ref<InputField> _inputField;
  Ref<Button> _btnGoTo;
};

// ---- Ads

// Takes effect at once for the present banner, and for all later ones.
class DebugToggleAdBannerSkip : public Parlex::Debug::DebugToggleAdsBannerSkip {
 public:
  void SetOn(bool isOn) override;
};

}  // namespace Game
