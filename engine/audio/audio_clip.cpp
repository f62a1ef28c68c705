/*
 * Keeps a clip's samples, or the means to make them again. New samples first make the voices
 * forget the clip's old device buffers. A background decoding fills a block that readers reach
 * through Whole, which waits for it. Freed samples leave their count behind, so the length is
 * known without decoding, while reading them decodes again.
 */
#include "engine/audio/audio_clip.h"

#include "engine/audio/audio_voices.h"
#include "engine/core/task.h"

AudioClip::~AudioClip() {
  if (AudioVoices::Exist()) AudioVoices::Get().Forget(Id());
}

void AudioClip::SetSamples(std::vector<int16_t> samples, int channels, int samplesPerSecond) {
  if (AudioVoices::Exist()) AudioVoices::Get().Forget(Id());
  _finish = nullptr;
  _decode = nullptr;
  _freed = 0;
  _samples =
      std::make_shared<AudioSamples>(AudioSamples{std::move(samples), channels, samplesPerSecond});
}

void AudioClip::SetSamplesLater(std::function<AudioSamples()> decode) {
  SetSamples({}, 1, 44100);
  _decode = std::move(decode);
  BeginDecoding();
}

void AudioClip::BeginDecoding() {
  // The task shares the block and copies the function, so it can finish even if the clip is
  // destroyed or given other samples meanwhile.
  _finish = BeginInBackground([samples = _samples, decode = _decode] { *samples = decode(); });
}

void AudioClip::Prepare() {
  // Clearing the mark makes a second call do nothing.
  if (std::exchange(_freed, 0)) BeginDecoding();
}

void AudioClip::FreeSamples() {
  if (!_decode || _freed) return;
  _freed = Whole().values.size();
  _samples->values = std::vector<int16_t>();  // frees their memory, too
}

const AudioSamples& AudioClip::Whole() const {
  if (_finish) _finish();
  return *_samples;
}

std::span<const int16_t> AudioClip::Samples() const {
  if (std::exchange(_freed, 0)) *_samples = _decode();
  return Whole().values;
}

float AudioClip::Length() const {
  const AudioSamples& whole = Whole();
  // One of the two counts is zero. 96000 values in stereo at 48000 a second last one second.
  return static_cast<float>(static_cast<double>(whole.values.size() + _freed) / whole.channels /
                            whole.perSecond);
}
