#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/asset.h"

// A decoded sound, from a WAV or Ogg Vorbis file or made by code.
class AudioClip : public Asset {
 public:
  AudioClip() = default;
  ~AudioClip() override;

  // Samples of one or two channels, one after the other.
  void SetSamples(std::vector<int16_t> samples, int channels, int samplesPerSecond);

  float Length() const;  // seconds
  int Channels() const { return _channels; }
  int SamplesPerSecond() const { return _samplesPerSecond; }
  std::span<const int16_t> Samples() const { return _samples; }

 private:
  std::vector<int16_t> _samples;
  int _channels = 1;
  int _samplesPerSecond = 44100;
};
