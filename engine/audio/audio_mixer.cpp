/*
 * Registers the two mixer assets with their stored fields, and finds a group by going through the
 * list in order, so the first of two equal names wins and empty entries are passed over.
 */
#include "engine/audio/audio_mixer.h"

#include <algorithm>

#include "engine/core/type_registry.h"

REGISTER_TYPE(AudioMixerGroup, "AudioMixerGroup", Asset);
REGISTER_TYPE(AudioMixer, "AudioMixer", Asset);

void AudioMixerGroup::Describe(Fields& fields) { fields("level", _level); }
void AudioMixer::Describe(Fields& fields) { fields("groups", _groups); }

Shared<AudioMixerGroup> AudioMixer::Find(std::string_view exactName) const {
  for (const Shared<AudioMixerGroup>& group : _groups)
    if (group && group->Name() == exactName) return group;
  return nullptr;
}
