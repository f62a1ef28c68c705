#pragma once

#include "base/core/audio/audio_manager.h"
#include "engine/ui/button.h"

namespace Parlex::Audio {

// Clicks when the button on its object, or below it, is pressed; without a button, when the object
// itself is pressed.
class AudioButtonSfx : public Component, public IPointerDown {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override { EnsureComponents(); }
  void OnPointerDown(const PointerEvent& event) override;

  Ref<::Button> Button();
  void EnsureComponents() { Button(); }

 private:
  Ref<::Button> _button;
  Shared<AudioConfig> _sfxOnClick;  // none: the click of all buttons
};

}  // namespace Parlex::Audio
