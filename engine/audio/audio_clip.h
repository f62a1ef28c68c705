#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "engine/core/asset.h"

// The samples of one or two channels; with two, left and right take turns.
struct AudioSamples {
  std::vector<int16_t> values;
  int channels = 1;
  int perSecond = 44100;
};

// A decoded sound, from an Ogg Vorbis file or made by code.
class AudioClip : public Asset {
 public:
  AudioClip() = default;
  ~AudioClip() override;

  void SetSamples(std::vector<int16_t> samples, int channels, int samplesPerSecond);
  // Decodes the sound on another thread. Reading the samples waits for that.
  void SetSamplesLater(std::function<AudioSamples()> decode);
  // Frees the samples once the device has its own copy, since music is large. Reading them again
  // has to wait for another decoding, unless Prepare was called before.
  void FreeSamples();
  void Prepare();
  bool CanDecodeAgain() const { return _decode != nullptr; }

  float Length() const;  // seconds
  int Channels() const { return Whole().channels; }
  int SamplesPerSecond() const { return Whole().perSecond; }
  std::span<const int16_t> Samples() const;

 private:
  const AudioSamples& Whole() const;
  void BeginDecoding();

  std::shared_ptr<AudioSamples> _samples = std::make_shared<AudioSamples>();
  std::function<void()> _finish;  // while another thread decodes
  std::function<AudioSamples()> _decode;
  mutable size_t _freed = 0;  // samples that only the device has
};
