#include "engine/audio/audio_clip.h"

#include "engine/audio/audio_voices.h"

AudioClip::~AudioClip() {
  if (AudioVoices::Exist()) AudioVoices::Get().Forget(Id());
}

void AudioClip::SetSamples(std::vector<int16_t> samples, int channels, int samplesPerSecond) {
  if (AudioVoices::Exist()) AudioVoices::Get().Forget(Id());
  _samples = std::move(samples);
  _channels = channels;
  _samplesPerSecond = samplesPerSecond;
}

float AudioClip::Length() const {
  return static_cast<float>(static_cast<double>(_samples.size()) / _channels / _samplesPerSecond);
}
