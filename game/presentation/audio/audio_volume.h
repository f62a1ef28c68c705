#pragma once

#include "engine/audio/audio_source.h"

namespace Game {

// Lets a source that stands in the scene follow the player's sound volume.
class Audio_Volume : public Component {
 public:
  void Describe(Fields& fields) override { fields("_audioSource", _audioSource); }
  void OnCreate() override;
  void OnEnable() override;

 private:
  void OnVolumeChanged(const float& volume);

  Ref<AudioSource> _audioSource;
  float _original = -1;  // below 0: not read yet
};

}  // namespace Game
