/*
 * Plays a click on pointer down, unless a button is found that cannot be clicked at that moment.
 */
#include "base/core/audio/audio_button_sfx.h"

#include "base/core/audio/audio_mixer_factory.h"
#include "engine/core/type_registry.h"

namespace Parlex::Audio {

REGISTER_TYPE(AudioButtonSfx, "Parlex.Audio.AudioButtonSfx", Component);

void AudioButtonSfx::Describe(Fields& fields) {
  fields("_button", _button);
  fields("_sfxOnClick", _sfxOnClick);
}

Ref<::Button> AudioButtonSfx::Button() {
  // Looks again on each call until one is found, so a button added after OnCreate counts too.
  if (!_button) _button = GetInChildren<::Button>();
  return _button;
}

void AudioButtonSfx::OnPointerDown(const PointerEvent&) {
  if (Button() && !_button->CanBeClicked()) return;
  AudioManager::Play(_sfxOnClick ? _sfxOnClick : AudioMixerFactory::SfxUIButtonClick());
}

}  // namespace Parlex::Audio
