/*
 * Scales the volume a source was authored with by the player's sound setting, whenever that
 * setting changes or the component is enabled.
 */
#include "game/presentation/audio/audio_volume.h"

#include "base/core/data/data_settings.h"
#include "engine/core/type_registry.h"

namespace Game {

using Parlex::Settings::DataSettings;

REGISTER_TYPE(Audio_Volume, "Game.Audio_Volume", Component);

void Audio_Volume::OnCreate() {
  DataSettings::SoundVolume().OnValueChanged.Add(this, &Audio_Volume::OnVolumeChanged);
  OnEnable();  // before its source can start by itself
}

void Audio_Volume::OnEnable() {
  // Read only once: at half volume a source authored with 0.6 holds 0.3, and taking that as the
  // original would halve it again.
  if (_original < 0 && _audioSource) _original = _audioSource->Volume();
  OnVolumeChanged(DataSettings::SoundVolume().Value());
}

void Audio_Volume::OnVolumeChanged(const float&) {
  if (_audioSource && _original >= 0)
    _audioSource->SetVolume(_original * DataSettings::SoundVolume().Value());
}

}  // namespace Game
