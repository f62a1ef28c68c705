/*
 * Answers which mixer group a bus plays through, from a table filled when the settings asset loads
 * and overwritten in part by OverrideMixer. The static calls go through Instance(), so the first
 * of them loads the asset, and each copes with there being none.
 */
#include "base/core/audio/audio_mixer_factory.h"

#include "engine/core/type_registry.h"

namespace Parlex::Audio {

REGISTER_TYPE(AudioMixerFactory, "Parlex.Audio.AudioMixerFactory", Asset);

void AudioMixerFactory::Describe(Fields& fields) {
  fields("_mappers", _mappers);
  fields("_sfxUIButtonClick", _sfxUIButtonClick);
}

void AudioMixerFactory::OnInitialize() {
  // When a bus is listed twice, try_emplace keeps the first entry.
  for (const BusMapper& mapper : _mappers) _lookup.try_emplace(mapper.Bus, mapper.MixerGroup);
}

Shared<AudioConfig> AudioMixerFactory::SfxUIButtonClick() {
  Shared<AudioMixerFactory> factory = Instance();
  return factory ? factory->_sfxUIButtonClick : nullptr;
}

Shared<AudioMixerGroup> AudioMixerFactory::GetGroup(AudioBus bus) {
  if (bus == AudioBus::None || bus == AudioBus::Master) return nullptr;
  Shared<AudioMixerFactory> factory = Instance();
  if (!factory) return nullptr;
  auto found = factory->_lookup.find(bus);
  return found == factory->_lookup.end() ? nullptr : found->second;
}

void AudioMixerFactory::OverrideMixer(const Shared<AudioMixer>& mixer) {
  Shared<AudioMixerFactory> factory = Instance();
  if (!mixer || !factory) return;
  // A bus whose name the mixer lacks keeps its earlier group.
  for (const auto& [bus, name] : NamesOfEnum(AudioBus{}))
    if (Shared<AudioMixerGroup> group = bus == AudioBus::None ? nullptr : mixer->Find(name))
      factory->_lookup[bus] = group;
}

}  // namespace Parlex::Audio
