#include "engine/audio/audio_clip.h"

#include "engine/audio/audio_voices.h"
#include "engine/core/task.h"

AudioClip::~AudioClip() {
  if (AudioVoices::Exist()) AudioVoices::Get().Forget(Id());
}

void AudioClip::SetSamples(std::vector<int16_t> samples, int channels, int samplesPerSecond) {
  if (AudioVoices::Exist()) AudioVoices::Get().Forget(Id());
  _finish = nullptr;
  _samples =
      std::make_shared<AudioSamples>(AudioSamples{std::move(samples), channels, samplesPerSecond});
}

void AudioClip::SetSamplesLater(std::function<AudioSamples()> decode) {
  SetSamples({}, 1, 44100);
  _finish =
      BeginInBackground([samples = _samples, decode = std::move(decode)] { *samples = decode(); });
}

const AudioSamples& AudioClip::Whole() const {
  if (_finish) _finish();
  return *_samples;
}

float AudioClip::Length() const {
  const AudioSamples& whole = Whole();
  return static_cast<float>(static_cast<double>(whole.values.size()) / whole.channels /
                            whole.perSecond);
}
